import { Field } from '#/components/screen/Field';
import { Segments } from '#/components/screen/Segments';
import { I18n } from '#/core/text/I18n';
import { MAX_LINE_MBPS } from './schemeLimits';

const choices = [100, 200, 500, MAX_LINE_MBPS, 2 * MAX_LINE_MBPS];

/** Chooses the speed of the Internet line. All speeds above the application's limit are one choice. */
export const BandwidthField = ({ value, onChange }: { value: number; onChange: (value: number) => void }) => (
  <Field label={I18n.t('makeSchemes.line')} help="Mbps">
    <Segments
      options={choices.map((choice) => ({
        value: choice,
        label: choice > MAX_LINE_MBPS ? I18n.t('makeSchemes.overLimit') : `${choice}`,
      }))}
      value={value}
      onChange={onChange}
    />
  </Field>
);
