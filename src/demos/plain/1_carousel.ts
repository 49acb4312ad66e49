/**
 * Builds a strip of tabs and a row of slides, and keeps the two in step in both directions. A tap
 * sets the goal, marks its tab at once and starts a smooth scroll; a scroll by hand marks the tab
 * of the slide that is nearest. While a goal is set, scroll events leave the tabs alone, so the
 * slides passed on the way don't flash up.
 */
const nav = document.querySelector('#nav') as HTMLElement;
const content = document.querySelector('#content') as HTMLElement;
const count = 8;

let current = 0;
/** Where a tap leads. On its way there the content passes others. */
let goal: number | undefined;

for (let place = 0; place < count; place += 1) {
  const tab = document.createElement('button');
  tab.type = 'button';
  tab.className = place === current ? 'active' : '';
  tab.textContent = `版块${place + 1}`;
  tab.addEventListener('click', () => slideTo(place));
  nav.append(tab);
  const slide = document.createElement('div');
  slide.textContent = `slider${place + 1}`;
  content.append(slide);
}

content.addEventListener('scroll', () => {
  // The nearest slide counts: at a width of 375, a scrollLeft of 800 gives 2.13, so place 2.
  const place = Math.round(content.scrollLeft / content.clientWidth);
  if (place === goal) goal = undefined;
  if (goal === undefined && place !== current) updateNavPosition(place);
});
for (const touch of ['pointerdown', 'wheel'])
  content.addEventListener(touch, () => {
    // A finger or wheel may end the journey before its goal. Unless the goal were dropped here,
    // the tabs would no longer follow the scrolling.
    goal = undefined;
  });

function slideTo(place: number): void {
  if (place === current) return;
  goal = place;
  updateNavPosition(place);
  content.scrollTo({ left: place * content.clientWidth, behavior: 'smooth' });
}

/** Marks the tab of the content, and brings it into view. */
function updateNavPosition(place: number): void {
  nav.children[current]?.classList.remove('active');
  nav.children[place]?.classList.add('active');
  current = place;
  const width = nav.children[0]?.clientWidth ?? 1;
  const inView = Math.floor(nav.clientWidth / width);
  const first = Math.round(nav.scrollLeft / width);
  if (place >= first && place < first + inView) return;
  // A tab beyond the right edge becomes the last in view, one beyond the left edge the first. With
  // 4 in view from 0, place 5 scrolls to 5 - 3 = 2, which shows 2 to 5.
  const next = place > first ? place - (inView - 1) : place;
  nav.scrollTo({ left: next * width, behavior: 'smooth' });
}
