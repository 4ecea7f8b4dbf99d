import { Icon, type IconName, Link } from '@orvel/components';
import { Lexer, type MarkedToken, type Token } from 'marked';
import { createElement, Fragment, type ReactNode, useMemo } from 'react';
import { TorAwareLink } from '../../components/common/TorAwareLink.tsx';
import { useGuideOpenNode } from '../../hooks/useGuideOpenNode.ts';
import styles from './GuideMarkdown.module.css';

const NAMED_CHARACTERS: Record<string, string> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&nbsp;': '\u00a0',
};

/** The lexer leaves character references as they are written. */
const resolveReferences = (text: string) =>
  text.replace(/&(?:#(x[\da-f]{1,5}|\d{1,6})|[a-z]+);/gi, (reference, code?: string) =>
    code ? String.fromCodePoint(Number(`0${code}`)) : (NAMED_CHARACTERS[reference] ?? reference),
  );

/** What a tip or a warning begins with. Few fonts have the characters, so they are drawn. */
const EMOJI_ICONS: Record<string, IconName> = { '💡': 'LIGHTBULB', '⚠️': 'WARNING' };

const renderText = (text: string) => {
  const emoji = Object.keys(EMOJI_ICONS).find((known) => text.startsWith(known));
  if (!emoji) return text;
  return (
    <>
      <Icon icon={EMOJI_ICONS[emoji]!} size={18} color="var(--TYPE_ORANGE)" className={styles.icon} />
      {text.slice(emoji.length)}
    </>
  );
};

/** A target that is no web address is the id of an article or a category. */
const ArticleLink = ({ target, children }: { target: string; children: ReactNode }) => {
  const { openNodeById } = useGuideOpenNode();
  return target.startsWith('http') ? (
    <TorAwareLink href={target}>{children}</TorAwareLink>
  ) : (
    <Link onClick={() => openNodeById(target)}>{children}</Link>
  );
};

const renderToken = (token: MarkedToken): ReactNode => {
  switch (token.type) {
    case 'heading':
      // The page beside the guide has the first level.
      return createElement(`h${Math.min(token.depth + 1, 6)}`, null, render(token.tokens));
    case 'paragraph':
      return <p>{render(token.tokens)}</p>;
    case 'list':
      return token.ordered ? (
        <ol start={token.start || 1}>{render(token.items)}</ol>
      ) : (
        <ul>{render(token.items)}</ul>
      );
    case 'list_item':
      return <li>{render(token.tokens)}</li>;
    case 'strong':
      return <strong>{render(token.tokens)}</strong>;
    case 'em':
      return <em>{render(token.tokens)}</em>;
    case 'codespan':
      return <code>{token.text}</code>;
    case 'link':
      return <ArticleLink target={token.href}>{render(token.tokens)}</ArticleLink>;
    case 'text':
      return token.tokens ? render(token.tokens) : renderText(resolveReferences(token.text));
    case 'escape':
      return token.text;
    default:
      // Whatever else, HTML too, is shown as it is written.
      return token.raw;
  }
};

const render = (tokens: Token[]): ReactNode =>
  createElement(Fragment, null, ...(tokens as MarkedToken[]).map(renderToken));

export const GuideMarkdown = ({ markdown }: { markdown?: string }) =>
  useMemo(
    () =>
      markdown && <article className={styles.article}>{render(Lexer.lex(markdown, { gfm: false }))}</article>,
    [markdown],
  );
