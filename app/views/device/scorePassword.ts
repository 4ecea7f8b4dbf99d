/*
 * Scores passwords with one zxcvbn estimator, which is built when the module loads and shared by
 * the calls.
 */
import { ZxcvbnFactory } from '@zxcvbn-ts/core';
import { adjacencyGraphs, dictionary } from '@zxcvbn-ts/language-common';

const estimator = new ZxcvbnFactory({ dictionary, graphs: adjacencyGraphs });

/** From 0, guessed at once, to 4. */
export const scorePassword = (password: string): number => estimator.check(password).score;
