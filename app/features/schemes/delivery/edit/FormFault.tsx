import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';

type Props = {
  isWrong: boolean;
  /** The cloud's reason. */
  fault?: string;
};

/** Shows errors above the button of a long form, whose wrong fields may be out of sight. */
export const FormFault = ({ isWrong, fault }: Props) => {
  const text = isWrong ? I18n.t('deliveryReport.checkFields') : fault;
  return text ? <Notice tone="danger" text={text} /> : null;
};
