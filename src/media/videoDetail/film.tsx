/*
 * Plays one video and draws its play button, hints and progress bar. When the film comes to the
 * front, an effect registers its element and lets begin start it; the cleanup stops and rewinds
 * it. The element's own events write the signals and the signals decide what is drawn, so the
 * button follows what the film does and not what was tapped. One flag, isFirst, is shared by all
 * films of the page.
 */
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { isIos, isWxBrowser, weChat } from 'shell';
import { isUpright } from '../../ui/films/frame';
import { playInFront, putInFront } from '../../ui/films/in-front';
import { coverOf, inPage } from '../../ui/films/in-page';
import { isStopped, playAloud } from '../../ui/films/play-aloud';
import { LineIcon } from '../../ui/pictures/line-icon';
import type { Video } from './ring';

/**
 * Used up by the first call of begin, in whatever browser, and not set again while the page lives.
 */
let isFirst = true;

/** WeChat lets no film begin by itself but on an iPhone, once it knows the page. */
async function begin(video: HTMLVideoElement, isStillInFront: () => boolean): Promise<void> {
  // Read before the flag is cleared in the next line. From the second film on this is false, and
  // WeChat is treated like other browsers.
  const isOwnStart = isFirst && isWxBrowser();
  isFirst = false;
  if (!isOwnStart) return playAloud(video);
  // In WeChat on other phones the first film stays paused until videoPlay starts it.
  if (!isIos()) return;
  // Both outcomes become a boolean, because the effect does not wait for begin and a rejection
  // would go unhandled.
  const isKnown = await weChat().then(
    () => true,
    () => false,
  );
  // Time has passed since the question, so the film may have left the front or been stopped by
  // now.
  if (isKnown && isStillInFront() && !isStopped(video)) playInFront(video);
}

export function Film({ of: video, isInFront }: { of: Video; isInFront: boolean }) {
  const film = useRef<HTMLVideoElement>(null);
  // The width is written straight to the element, so the frequent time updates do not draw the
  // component again.
  const progress = useRef<HTMLElement>(null);
  const isPaused = useSignal(true);
  const isMuted = useSignal(false);
  const isWaiting = useSignal(false);
  const isBroken = useSignal(false);
  const { address, frame } = video;

  useEffect(() => {
    const { current: element } = film;
    if (!isInFront || !element) return;
    const leaveFront = putInFront(element);
    // Belongs to this run of the effect. The cleanup sets it to false, which keeps a begin that
    // still waits for WeChat from starting a film that has left.
    let isHere = true;
    begin(element, () => isHere);
    return () => {
      isHere = false;
      leaveFront();
      element.pause();
      // Set by hand, as the muted property below is the same on each render and a new render would
      // not bring it back.
      element.muted = true;
      element.currentTime = 0;
    };
  }, [isInFront, address]);

  // A broken film is loaded anew, a paused one is started, and one that plays with sound is
  // paused. One that plays muted is left running.
  function videoPlay(): void {
    const { current: element } = film;
    if (!element) return;
    if (isBroken.value) {
      isBroken.value = false;
      element.load();
      playAloud(element);
    } else if (element.paused) playAloud(element);
    // The first tap has just turned the sound on.
    else if (!isMuted.value) element.pause();
  }

  function follow({ currentTarget: { currentTime, duration } }: { currentTarget: HTMLVideoElement }): void {
    // A missing or zero duration in the frame gives way to the element's own. At 15 of 60 seconds
    // the bar is 25.00% wide.
    const whole = frame?.duration || duration;
    if (progress.current) progress.current.style.width = `${((currentTime / whole) * 100).toFixed(2)}%`;
  }

  return (
    <>
      <video
        {...inPage}
        ref={film}
        class={isUpright(frame) ? 'upright' : ''}
        src={address}
        poster={coverOf(address)}
        loop
        muted
        preload="auto"
        onPlay={() => {
          isPaused.value = false;
        }}
        onPause={() => {
          isPaused.value = true;
        }}
        onVolumeChange={({ currentTarget: { muted } }) => {
          // Also follows changes made by code, such as the muting in the cleanup.
          isMuted.value = muted;
        }}
        onTimeUpdate={follow}
        onLoadStart={() => {
          isBroken.value = false;
        }}
        onWaiting={() => {
          isWaiting.value = true;
        }}
        onPlaying={() => {
          isWaiting.value = false;
        }}
        onError={() => {
          isBroken.value = true;
        }}
      >
        您的浏览器不支持 video 标签。
      </video>
      <button
        type="button"
        class={`play ${isPaused.value ? 'paused' : ''}`}
        aria-label={isPaused.value ? '播放' : '暂停'}
        onClick={videoPlay}
      >
        {isBroken.value ? <b>视频加载失败，点击重试</b> : <LineIcon path="M8 5.500v13l11-6.500z" />}
      </button>
      {isWaiting.value && !isPaused.value && !isBroken.value && <i class="spinner late" />}
      {isMuted.value && !isPaused.value && <p class="muted">点一下，打开声音</p>}
      <div class="progress">
        <i ref={progress} />
      </div>
    </>
  );
}
