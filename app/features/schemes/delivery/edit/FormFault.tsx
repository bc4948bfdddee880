import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';

type Props = {
  isWrong: boolean;
  /** Why the cloud did not take it. */
  fault?: string;
};

/** Above the button of a long form, whose faulty fields may be out of sight. */
export const FormFault = ({ isWrong, fault }: Props) => {
  const text = isWrong ? I18n.t('deliveryReport.checkFields') : fault;
  return text ? <Notice tone="danger" text={text} /> : null;
};
