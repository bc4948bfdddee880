/*
 * Shows nine paragraphs, from `DisclaimerIntl.prompt1` to `DisclaimerIntl.prompt9`, without a
 * heading.
 */
import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { Paragraphs } from './Paragraphs';

export default function DisclaimerIntl() {
  useHeader({ title: I18n.t('DisclaimerIntl.title') });
  return <Paragraphs texts={Array.from({ length: 9 }, (_, index) => I18n.t(`DisclaimerIntl.prompt${index + 1}`))} />;
}
