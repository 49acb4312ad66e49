/** Written in by the build: whether the pages run against the mall server on this machine. */
declare const LOCAL: boolean;

/** What the test pages show and whom they call. On a developer's machine it is all the mall server there. */
const files = LOCAL ? `http://files.localhost:${location.port}` : 'https://files.test.example';
export const sampleClip = `${files}/films/honey-pot.webm`;
export const samplePicture = `${files}/goods/honey-pot.svg`;
/** Host and port of the development server, whose chat sends every text to all. */
export const developmentServer = LOCAL ? location.host : 'mall.test.example';
