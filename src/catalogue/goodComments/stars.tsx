import type { Signal } from '@preact/signals';

const words = ['非常差', '差', '一般', '好', '非常好'];

/** One to five stars. */
export const Stars = ({ points }: { points: Signal<number> }) => (
  <div class="stars" role="radiogroup" aria-label="评分">
    {words.map((word, place) => (
      // biome-ignore lint/a11y/useSemanticElements: a radio button of the browser's cannot be a star that others light up.
      <button
        key={word}
        type="button"
        role="radio"
        aria-label={`${place + 1} 星，${word}`}
        aria-checked={points.value === place + 1}
        class={place < points.value ? 'lit' : ''}
        onClick={() => {
          points.value = place + 1;
        }}
      >
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d="m12 3.200 2.700 5.600 6.100.8-4.500 4.300 1.100 6.100-5.400-3-5.400 3 1.100-6.100-4.500-4.300 6.100-.8z" />
        </svg>
      </button>
    ))}
    <span aria-hidden="true">{words[points.value - 1]}</span>
  </div>
);
