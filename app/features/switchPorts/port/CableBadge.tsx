/*
 * Shows a cable's state as a badge. Its tone is looked up by the exact colour string, and is
 * 'neutral' for a colour without an entry.
 */
import { StatusBadge } from '#/components/screen/StatusBadge';
import type { Tone } from '#/components/theme';
import type { CableState } from '#/services/switch/cloud/cable';

const toneOf: Record<string, Tone> = { '#52C41A': 'success', '#F5222D': 'danger', '#F2994A': 'warning' };

export const CableBadge = ({ state: { statusText, textColor } }: { state: CableState }) => (
  <StatusBadge text={statusText} tone={toneOf[textColor] ?? 'neutral'} />
);
