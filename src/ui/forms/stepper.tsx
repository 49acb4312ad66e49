import './stepper.css';

/** A number of pieces with a button to either side. There is always one piece at least, unless `least` is 0. */
export const Stepper = ({
  number,
  set,
  least = 1,
}: {
  number: number;
  set: (number: number) => void;
  least?: 0 | 1;
}) => (
  <div class="stepper">
    <button
      type="button"
      aria-label="减少"
      data-sign="−"
      disabled={number <= least}
      onClick={() => set(number - 1)}
    />
    <output aria-label="数量">{number}</output>
    <button type="button" aria-label="增加" data-sign="+" onClick={() => set(number + 1)} />
  </div>
);
