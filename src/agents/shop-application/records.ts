/** A member's application for a shop as the mall keeps it: his answers by the names of their fields, and its number. */
export type ShopApplication = { id: number | string } & Record<string, string | number | null | undefined>;

/** As the mall sends it: what concerns where the shop sells stands beside it. */
export interface FoundApplication {
  merchant: ShopApplication | null;
  /** The mall in whose columns the shop publishes. */
  paySourceMall: number | string;
  /** How far it delivers, in metres, and where it lies: longitude and latitude. */
  angleOther: number | string;
  anglex: number | string;
  angley: number | string;
}
