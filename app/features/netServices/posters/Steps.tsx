/*
 * Translates the step names, whose order is the order shown, and hands them to `StepHead`.
 */
import { StepHead } from '#/components/screen/StepHead';
import { I18n } from '#/core/text/I18n';

const names = ['stepPoster', 'stepConnected', 'stepNotConnected', 'stepDone'];

export const Steps = ({ step }: { step: number }) => (
  <StepHead steps={names.map((name) => I18n.t(`scanConnectWifi.${name}`))} step={step} />
);
