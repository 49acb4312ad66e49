/**
 * Lets TypeScript accept imports of stylesheets, which carry no types here.
 */
declare module '*.css';
