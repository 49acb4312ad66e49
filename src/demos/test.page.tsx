import './test.css';
import { ready, show, toast } from 'shell';

interface Section {
  /** By their numbers below `image/t/`. */
  pictures: number[];
  /** How many hotspots lie over each picture, side by side. */
  spots?: number;
  /** Each picture stands in a link. */
  isLinked?: true;
  hasArrows?: true;
}

/** Screens of the shop, in strips. */
const sections: Section[] = [
  { pictures: [1] },
  { pictures: [2, 3], isLinked: true },
  { pictures: [4], spots: 5 },
  { pictures: [5, 6] },
  { pictures: [7, 8], spots: 2 },
  { pictures: [9, 10, 11, 12], isLinked: true },
  { pictures: [13], hasArrows: true },
  { pictures: [14, 15, 16], spots: 4 },
  { pictures: [17, 18], spots: 3 },
  { pictures: [19, 20], spots: 2 },
  { pictures: [21, 22, 23, 24] },
];

// The column is drawn for a screen 3.2 rem wide, until the window changes and the shop's own size holds again.
const { documentElement } = document;
documentElement.style.fontSize = `${Math.min(documentElement.clientWidth, 1024) / 3.2}px`;

ready(() => show(<Mockup />));

/** Tells what was touched: a picture (1), the picture in a link (2), or a hotspot (3). */
function vconsole(element: Element, type: 1 | 2 | 3): void {
  if (type === 1) toast((element as HTMLImageElement).src, 1000);
  if (type === 2) toast(element.querySelector('img')?.src ?? '', 1000);
  if (type !== 3) return;
  const place = [...(element.parentElement?.children ?? [])].indexOf(element);
  toast(`${place} ${element.closest('section')?.className}`, 100);
}

const Mockup = () => (
  <div class="mockup">
    {sections.map((section, place) => (
      <section key={place} class={`part${place + 1}`}>
        {section.pictures.map((number) => (
          <Strip key={number} number={number} of={section} />
        ))}
        {section.hasArrows &&
          ['arrow_left', 'arrow_right'].map((name) => (
            <button key={name} type="button" aria-label={name} onClick={() => toast(name, 100)} />
          ))}
      </section>
    ))}
  </div>
);

function Strip({ number, of: { spots = 0, isLinked } }: { number: number; of: Section }) {
  const src = `image/t/${number}.jpg`;
  if (isLinked)
    return (
      <button type="button" onClick={({ currentTarget }) => vconsole(currentTarget, 2)}>
        <img src={src} alt={`图 ${number}`} />
      </button>
    );
  return (
    <div class="strip">
      <button
        type="button"
        onClick={({ currentTarget }) => vconsole(currentTarget.children[0] ?? currentTarget, 1)}
      >
        <img src={src} alt={`图 ${number}`} />
      </button>
      <div class="spots">
        {Array.from({ length: spots }, (_, place) => (
          <button
            key={place}
            type="button"
            aria-label={`热区 ${place + 1}`}
            onClick={({ currentTarget }) => vconsole(currentTarget, 3)}
          />
        ))}
      </div>
    </div>
  );
}
