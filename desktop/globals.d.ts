/** Fixed when the program is built. */
declare const __VERSION__: string;
declare const __COMMIT__: string;
declare const __DEV__: boolean;
