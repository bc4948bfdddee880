import { StatusBadge } from '#/components/screen/StatusBadge';
import { I18n } from '#/core/text/I18n';
import type { LinkMark } from './checkLinks';

const faces = {
  waiting: ['neutral', 'waitTest'],
  checking: ['primary', 'testing'],
  success: ['success', 'pingOk'],
  fail: ['danger', 'pingNotOk'],
  unable: ['neutral', 'cannotTest'],
} as const;

/** The result of a ping. */
export const Answer = ({ status = 'waiting' }: { status?: LinkMark }) => {
  const [tone, text] = faces[status];
  return <StatusBadge tone={tone} text={I18n.t(`netBridgeMng.${text}`)} />;
};
