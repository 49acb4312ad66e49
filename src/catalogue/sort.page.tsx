/*
 * Shows the departments as named sections, whose parts are buttons that lead to their goods.
 * `departments` is asked once the page is set up; `Departments` draws the waiting state until the
 * answer is there, and then the sections that `isShown` lets through.
 */
import { goTo, isApp, isForAgents, pageTitle, ready, set_footer, set_header, show } from 'shell';
import { Magnifier } from '../ui/forms/magnifier';
import { Sections } from '../ui/lists/sections';
import { Picture } from '../ui/pictures/picture';
import { Awaited, needed } from '../ui/waiting/needed';
import { type ColumnNode, categoriesLast, isShown } from './columns';
import { openSearch } from './open-search';
import { SearchEntry } from './search-entry';
import { findDepartments } from './stored-columns';

const departments = needed(() => findDepartments(categoriesLast));

ready(() => {
  pageTitle.value = '搜索';
  if (isApp()) set_header('sort', '搜索', false, <SearchButton />);
  set_footer('sort');
  show(<Categories />);
  departments.ask();
});

const SearchButton = () => (
  <button type="button" class="search-button" aria-label="搜索" onClick={openSearch}>
    <Magnifier />
  </button>
);

function Categories() {
  return (
    <div class="still-screen over-tabs categories">
      {!isApp() && !isForAgents && <SearchEntry />}
      <Departments />
    </div>
  );
}

function Departments() {
  // If all departments are hidden, this is an empty list and not undefined, so the waiting state
  // ends all the same.
  const shown = departments.answer.value?.filter(isShown);
  if (!shown) return <Awaited of={departments} name="分类" />;
  return (
    <Sections
      class="parts"
      names={shown.map(({ label }) => label)}
      section={(place) => <Parts of={shown[place]?.children ?? []} />}
    />
  );
}

/**
 * `index` counts shown parts only, because the goods page looks it up in a list filtered the same
 * way: if the second of four parts is hidden, the third is sent as 1.
 */
const Parts = ({ of: parts }: { of: ColumnNode[] }) => (
  <ul>
    {parts.filter(isShown).map(({ id, fid, image, label }, index) => (
      <li key={id}>
        <button type="button" onClick={() => goTo(`sortProductListShow?id=${id}&fid=${fid}&index=${index}`)}>
          <Picture src={image} width={60} height={60} />
          {label}
        </button>
      </li>
    ))}
  </ul>
);
