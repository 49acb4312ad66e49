/*
 * Lists the certificates behind the dealers' goods: four pictures that open in one viewer, and a
 * test report as a PDF.
 */
import { packageFolder } from 'shell';
import { DocumentLink } from '../../ui/over/document-link';
import { viewPictures } from '../../ui/pictures/viewer';

const folder = 'image/icon/quafile/';
const papers = ['厂家生产许可证', '厂家营业执照', '平台营业执照', 'Morvane商标证书'];
/**
 * A picture's file follows from its place in `papers`: place 2 gives 003.jpg. Reordering the names
 * therefore pairs them with other files, and the place also tells the viewer where to start.
 */
const pictures = papers.map((alt, place) => ({ src: `${packageFolder}${folder}00${place + 1}.jpg`, alt }));

/** The papers of the goods that dealers sell. */
export const Documents = () => (
  <ul class="dealer-papers">
    {papers.map((name, start) => (
      <li key={name}>
        <button type="button" class="go" onClick={() => viewPictures({ pictures, start, label: '资质证件' })}>
          {name}
        </button>
      </li>
    ))}
    <li>
      <DocumentLink path={`${folder}005.pdf`} class="go">
        Morvanevad检测报告
      </DocumentLink>
    </li>
  </ul>
);
