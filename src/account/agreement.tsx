/*
 * Draws the user agreement from the chapter data, after the operator's details and the site have
 * been filled in. Chapter, clause and item numbers come from positions in the arrays, so moving or
 * inserting an entry renumbers those behind it.
 */
import './agreement.css';
import { operator, packDomain } from 'shell';
import { type Chapter, type Clause, chapters, welcome } from './agreement-text';

const names = { ...operator, site: packDomain };
const numerals = [...'一二三四五六七八九'];
/**
 * `place` counts from 0 and may go up to 18: 0 gives 一, 9 gives 十 alone, 10 gives 十一 and 18 gives
 * 十九.
 */
const numeral = (place: number) =>
  place < 9 ? numerals[place] : `十${place > 9 ? numerals[place - 10] : ''}`;

/** The mall's user agreement. */
export const Agreement = () => (
  <article class="agreement">
    {welcome(names).map((text) => (
      <p key={text}>{text}</p>
    ))}
    {chapters(names).map((chapter, place) => (
      <ChapterText key={chapter.title} {...chapter} place={place} />
    ))}
  </article>
);

function ChapterText({ title, opening, clauses, place }: Chapter & { place: number }) {
  return (
    <div>
      <h2>
        {numeral(place)}、{title}
      </h2>
      {opening && <p>{opening}</p>}
      {clauses.map((clause, index) => (
        <ClauseText
          key={index}
          {...(typeof clause === 'string' ? { text: clause } : clause)}
          number={`${place + 1}.${index + 1}`}
        />
      ))}
    </div>
  );
}

function ClauseText({ text, items = [], rest, number }: Clause & { number: string }) {
  return (
    <>
      <p>
        {number} {text}
      </p>
      {rest && <p>{rest}</p>}
      {items.map((item, place) => {
        // A plain string counts as an item without lettered lines. The letters below suffice for
        // two lines an item.
        const { text, lettered } = typeof item === 'string' ? { text: item, lettered: [] } : item;
        return [
          <p key={text}>
            {number}.{place + 1} {text}
          </p>,
          ...lettered.map((text, letter) => (
            <p key={text}>
              {'ab'[letter]}. {text}
            </p>
          )),
        ];
      })}
    </>
  );
}
