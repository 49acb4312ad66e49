/** A fault of whoever asks for the build, said in words for them. */
export class BuildError extends Error {
  override name = 'BuildError';
}

/** By its name, since `npm start` loads the build and its classes anew each time. */
export const isBuildError = (failure: unknown): failure is BuildError =>
  failure instanceof Error && failure.name === 'BuildError';
