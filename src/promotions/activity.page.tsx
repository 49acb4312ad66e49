/*
 * Shows four pictures as one strip with a back button, and loads them only when `set_imghtml`,
 * which it offers through the shell, is called.
 */
import '../ui/over/round-back.css';
import { signal } from '@preact/signals';
import { assetFolder, BackButton, noAnswer, offer, ready, show } from 'shell';
import { Missing, needed } from '../ui/waiting/needed';

const imgArr = [1, 2, 3, 4].map((place) => `${assetFolder}activity-${place}.svg`);

/** The page stays blank until it is asked for its pictures, which then appear together. */
const strip = needed(() => Promise.all(imgArr.map(loaded)));
const isAsked = signal(false);

/**
 * Resolves with the address itself, so that `Promise.all` keeps the order of `imgArr` whichever
 * picture arrives first. One picture that fails rejects the whole strip.
 */
function loaded(src: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const picture = new Image();
    picture.onload = () => resolve(src);
    picture.onerror = () => reject(noAnswer());
    picture.src = src;
  });
}

function set_imghtml(): void {
  isAsked.value = true;
  strip.ask();
}
offer({ set_imghtml });

ready(() => show(<Strip />));

const Strip = () => (
  <div class="activity">
    <BackButton class="round-back" />
    {isAsked.value && strip.isMissing.value ? (
      <Missing of={strip} />
    ) : (
      strip.answer.value?.map((src) => <img key={src} src={src} alt="" />)
    )}
  </div>
);
