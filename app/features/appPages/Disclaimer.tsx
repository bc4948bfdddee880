/*
 * Shows a subtitle and eight numbered items as paragraphs. Index 0 gives `disclaim.item1`, index 7
 * gives `disclaim.item8`.
 */
import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { Paragraphs } from './Paragraphs';

export default function Disclaimer() {
  useHeader({ title: I18n.t('disclaim.title') });
  const items = Array.from({ length: 8 }, (_, index) => I18n.t(`disclaim.item${index + 1}`));
  return <Paragraphs texts={[`      ${I18n.t('disclaim.subTitle')}`, ...items]} />;
}
