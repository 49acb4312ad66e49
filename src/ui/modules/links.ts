/**
 * The page that a link of the operator's leads to. Beside whole addresses he writes short ones: `flashsale`,
 * `goodDetails/10205`, and `sortProductListShow/<part>/<department>/<place>` for the goods of a department.
 */
export function changeUrl(url: string): string {
  if (/\.html|[?#:]/.test(url)) return url;
  const [page, id, department, place, ...more] = url.split('/');
  if (!page || !id || page === 'alliance' || more.length) return url;
  if (!department) return `${page}?id=${id}`;
  const isDepartment = page === 'sortProductListShow' && place;
  return isDepartment ? `${page}?id=${id}&fid=${department}&index=${place}` : url;
}
