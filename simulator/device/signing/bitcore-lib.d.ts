/**
 * Declares bitcore-lib without types, so its imports are any.
 */
declare module 'bitcore-lib';
