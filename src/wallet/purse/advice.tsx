/** What a member should know before he moves tokens. */
export const Advice = ({ lines }: { lines: string[] }) => (
  <section class="token-advice">
    <h2>提示</h2>
    {lines.map((line, place) => (
      <p key={line}>
        {place + 1}、{line}
      </p>
    ))}
  </section>
);
