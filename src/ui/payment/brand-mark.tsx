import './brand-mark.css';
import { Picture } from '../pictures/picture';

/**
 * Stands beside the name of a payment service, a way to pay or a bank: the picture that the mall has of it, or else the
 * first character of its name.
 */
export function BrandMark({ name, picture }: { name: string; picture?: string }) {
  if (picture) return <Picture class="brand-mark" src={picture} width={26} height={26} />;
  const brand = ['微信', '支付宝'].find((word) => name.includes(word));
  return (
    <i class="brand-mark" data-brand={brand} aria-hidden="true">
      {name[0]}
    </i>
  );
}
