/** What a broadcast is made of: pieces of a second that can be played from their beginning. */
const format = {
  mimeType: 'video/mp4;codecs="avc1.42E01E,opus"',
  videoBitsPerSecond: 400_000,
  audioBitsPerSecond: 24_000,
  videoKeyFrameIntervalDuration: 1000,
};

/** Films the canvas, and hands over every second as soon as it is there. The answer ends it. */
export function record(
  canvas: HTMLCanvasElement,
  take: (piece: Blob) => void,
  sound?: MediaStream,
): () => void {
  const film = canvas.captureStream(15);
  // The camera itself stays on when the sending ends.
  for (const track of sound?.getAudioTracks() ?? silence()) film.addTrack(track.clone());
  const recorder = new MediaRecorder(film, format);
  recorder.ondataavailable = ({ data }) => data.size && take(data);
  recorder.start(1000);
  return () => {
    if (recorder.state !== 'inactive') recorder.stop();
    for (const track of film.getTracks()) track.stop();
  };
}

/** Players wait for a sound that was promised. */
function silence(): MediaStreamTrack[] {
  const context = new AudioContext();
  const end = context.createMediaStreamDestination();
  const source = context.createConstantSource();
  const volume = context.createGain();
  volume.gain.value = 0;
  source.connect(volume).connect(end);
  source.start();
  return end.stream.getAudioTracks();
}
