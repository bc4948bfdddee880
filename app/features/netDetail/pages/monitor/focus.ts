import type { ReactNode } from 'react';
import type { Measurable } from '#/components/chart/Chart';

/** What was touched on a chart, and where on it. */
export type Focus = { index: number; x: number; y: number; label?: ReactNode; labelElement?: ReactNode };

/** Without `focus` and `chart`, the focus ends. */
export type OnFocus = (kind: 'deviceInfo' | 'staExperience', focus?: Focus, chart?: Measurable) => void;

export type FocusProps = { focusData?: Focus; onFocus: OnFocus };
