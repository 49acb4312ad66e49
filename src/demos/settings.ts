/** What the test pages show and whom they call: the mall server on a developer's machine. No release has them. */
const files = `http://files.localhost:${location.port}`;
export const sampleClip = `${files}/films/honey-pot.webm`;
export const samplePicture = `${files}/goods/honey-pot.svg`;
/** Host and port of its chat, which sends every text to all. */
export const developmentServer = location.host;
