/*
 * Draws the step header of the roaming setup from one ordered table.
 */
import { StepHead } from '#/components/screen/StepHead';
import { I18n } from '#/core/text/I18n';

/**
 * The order of the keys is the order of the steps: `signalAdjust` gives 2, counted from 0.
 */
const steps = { selectType: 'selectType', apGroup: 'apGroup', signalAdjust: 'setCoverage' };

/** Shows the current step of the roaming setup. */
export const RoamProcessBar = ({ currentProcess }: { currentProcess: keyof typeof steps }) => (
  <StepHead
    steps={Object.values(steps).map((key) => I18n.t(`roamOptimize.${key}`))}
    step={Object.keys(steps).indexOf(currentProcess)}
  />
);
