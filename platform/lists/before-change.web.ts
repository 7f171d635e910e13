import { Component } from "react";

interface BeforeChangeProps {
  /** Its change is what this waits for. */
  value: unknown;
  /** Called while the page is still as it was. What it returns is called once it has changed. */
  prepare: () => (() => void) | null;
}

/** Draws nothing. Hooks only ever see the page after the change. */
export class BeforeChange extends Component<BeforeChangeProps> {
  override getSnapshotBeforeUpdate({ value }: BeforeChangeProps): (() => void) | null {
    return value === this.props.value ? null : this.props.prepare();
  }

  override componentDidUpdate(_props: unknown, _state: unknown, finish: (() => void) | null): void {
    finish?.();
  }

  override render(): null {
    return null;
  }
}
