/** Fixed when the program is built. */
declare const __VERSION__: string;
declare const __COMMIT__: string;
declare const __DEV__: boolean;
/** Only the demo has it: the server that stands in for the internet, and the demo's origin towards the daemon. */
declare const __DEMO__: { services: string; origin: string } | undefined;
/** Hosts that this build's page may ask beside the usual ones. */
declare const __PAGE_HOSTS__: string[];
/** Where updates come from, and the key that has to have signed them. */
declare const __UPDATES__: { feed: string; publicKey?: string };
