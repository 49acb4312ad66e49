/** The sign of searching, as high as the text beside it. */
export const Magnifier = () => (
  <svg
    class="magnifier"
    viewBox="0 0 16 16"
    width="1em"
    height="1em"
    fill="none"
    stroke="currentColor"
    stroke-width="1.6"
    stroke-linecap="round"
    aria-hidden="true"
  >
    <circle cx="7" cy="7" r="4.8" />
    <path d="m10.7 10.7 3.3 3.3" />
  </svg>
);
