/** A member's application to deal in the operator's goods in a district, a city or a province. */
export interface DealerApplication {
  id: number;
  /** 1 sent, 2 approved, 3 refused, with the `reason` for that. */
  examine: number;
  reason?: string;
  /** 1: he has seen his card as a dealer. */
  isRead?: number;
  areaType: Area;
  /** Orders for the large and the small gift box. */
  bigGiftNumber: number;
  smallGiftNumber: number;
  userName: string;
  idCardNo: string;
  userPhone: string;
  /** His level and his account as he applied. */
  starName: string;
  starId: number;
  userAccount: string;
  province: string;
  city: string;
  county: string;
  provinceCode: string;
  cityCode: string;
  countyCode: string;
}

/** 3 a district, 4 a city, 5 a province. */
export type Area = 3 | 4 | 5;
