/** A comment that another page has prepared for the member to write: on an article, for instance. */
export interface PreparedComment {
  comment_content: string;
  comment_points: number;
  image: string[];
  video: string[];
  is_anonymous: number;
  order_number: string;
  product_id: number | string;
  product_attribute: string;
}
