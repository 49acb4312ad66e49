import './chances.css';

/** How often the member can still draw. */
export const Chances = ({ label, left, unit }: { label: string; left: number | null; unit?: string }) => (
  <p class="chances">
    {label}：<b>{left ?? '--'}</b>
    {unit}
  </p>
);
