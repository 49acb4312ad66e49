import { Component, type ComponentChildren, type FunctionComponent, render } from 'preact';
import { Failed } from './nothing';
import { Retry } from './retry';

/**
 * Draws the page's own screen in place of its loading placeholder. Called again it updates the screen, though a page
 * whose state lies in signals has no need to.
 */
export function show(screen: ComponentChildren): void {
  const page = document.getElementById('page');
  if (!page) return;
  if (page.classList.contains('loading')) {
    page.className = '';
    page.textContent = '';
  }
  render(<Drawn instead={Failed}>{screen}</Drawn>, page);
}

/** Draws something of its own beside the page's screen: a bar, a pop-up. The same id draws in the same place. */
export function drawLayer(id: string, content: ComponentChildren, place: 'before' | 'after' = 'after'): void {
  let layer = document.getElementById(id);
  if (!layer) {
    layer = document.createElement('div');
    layer.id = id;
    if (place === 'before') document.body.prepend(layer);
    else document.body.append(layer);
  }
  layer.className = '';
  render(<Drawn instead={Retry}>{content}</Drawn>, layer);
}

/**
 * A part of many, such as a row of a list. One that cannot be drawn is left out, and takes nothing else from the page.
 */
export const Part = ({ children }: { children: ComponentChildren }) => (
  <Drawn instead={Left}>{children}</Drawn>
);
const Left = () => null;

/** What cannot be drawn, as from a record that lacks a part, offers to try again. The fault is still reported. */
class Drawn extends Component<
  { children: ComponentChildren; instead: FunctionComponent<{ again: () => void }> },
  { hasFailed: boolean }
> {
  /** Other content may be sound. */
  componentWillReceiveProps(): void {
    this.setState({ hasFailed: false });
  }

  componentDidCatch(fault: unknown): void {
    this.setState({ hasFailed: true });
    setTimeout(() => {
      throw fault;
    });
  }

  render() {
    const { children, instead: Instead } = this.props;
    if (this.state.hasFailed) return <Instead again={() => this.setState({ hasFailed: false })} />;
    return children;
  }
}
