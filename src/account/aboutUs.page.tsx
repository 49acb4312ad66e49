/*
 * Shows the mall's own description as markup, with the waiting view in its place until the details
 * requested through `mall` have arrived.
 */
import { fetchMallDetails, ready, set_header, show } from 'shell';
import { Markup } from '../ui/texts/markup';
import { Awaited, needed } from '../ui/waiting/needed';

const mall = needed(fetchMallDetails);

ready(() => {
  set_header('aboutUs', '关于我们');
  show(<AboutUs />);
  mall.ask();
});

function AboutUs() {
  const detail = mall.answer.value;
  if (!detail) return <Awaited of={mall} />;
  return <Markup html={detail.about_us ?? ''} class="about-us" />;
}
