/** The hand that wins each prize of the festival's draw, in the order of the prizes, and the prize's picture. */
export const cakes = [
  { hand: '一秀', picture: 'moon-cake' },
  { hand: '二举', picture: 'red-envelope' },
  { hand: '四进', picture: 'honey-pot' },
  { hand: '三红', picture: 'scarf' },
  { hand: '对堂', picture: 'teapot' },
  { hand: '状元', picture: 'gem-stone' },
  { hand: '状元王中王', picture: 'mobile-phone' },
];

/** Who has won nothing gets flowers. */
export const pictureOf = (prize_sort: number): string => cakes[prize_sort]?.picture ?? 'bouquet';
