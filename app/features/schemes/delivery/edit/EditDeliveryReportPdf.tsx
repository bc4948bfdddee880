/*
 * Joins the stored title data with what the user has typed into one `form`, which feeds the cover
 * card, the checks and the tracking. Changes gather in `typedValues` until a save sends them,
 * reads the data back and empties them. The `unsaved` object from the route carries values beyond
 * the life of the page: texts from a failed save, and the introduction the user saw before
 * changing it. The lists below do their own reading and writing.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import { getDeliveryTitleInfo } from '../reportCalls';
import { CameraRows } from './CameraRows';
import { CoverCard } from './CoverCard';
import { DeviceRows } from './DeviceRows';
import { LogoCard } from './LogoCard';
import { copyrightFault, saveReport, type TypedValues, titleFault, titleForm } from './reportForm';
import { formKey, partKey } from './reportParts';
import { TeamRows } from './TeamRows';

const t = I18n.t;

/**
 * A page where the user edits the report for the customer. Lists, logo and date are stored at once, texts and switches
 * when he saves.
 */
export default function EditDeliveryReportPdf({ route }: ScreenProps<'EditDeliveryReportPdf'>) {
  // `unsaved` is changed in place and not through state, so writing to it causes no render, and
  // whoever holds the same object sees the changes.
  const { network, unsaved } = route.params;
  const [typedValues, setTypedValues] = useState<TypedValues>(unsaved.typedValues ?? {});
  // Merges into the current state, not into that of the last render, so that two quick changes to
  // different fields are both kept.
  const changeValues = (changes: TypedValues) => setTypedValues((current) => ({ ...current, ...changes }));
  const query = useRead(partKey(network, 'title'), () => atCloud(network, getDeliveryTitleInfo));
  /** Saves the texts and switches. If that fails, `unsaved` keeps them for when the user opens the page again. */
  const save = useWrite(
    async () => {
      // Cleared before the call, so that texts from an earlier failure don't come back after a
      // success. The `catch` puts the current ones there and throws again; without that, the
      // failure would pass for a success and the typed values would be emptied.
      unsaved.typedValues = undefined;
      await saveReport(network, typedValues, unsaved.seenIntroductions).catch((fault) => {
        unsaved.typedValues = typedValues;
        throw fault;
      });
      // Until it is read back, the form shows what was typed.
      await queryClient.invalidateQueries({ queryKey: formKey(network) });
    },
    [],
    () => {
      setTypedValues({});
      toast.success(t('deliveryReport.saveSuccess'));
    },
  );
  // A running save goes on if the page is left.
  const onBack = useWayBack(route, !save.isBusy && Object.keys(typedValues).length > 0, () => {
    // Drops what a failed save has left, so that the next visit starts from the stored values.
    unsaved.typedValues = undefined;
    back(route);
  });
  useHeader({ title: t('deliveryReport.editReport'), subtitle: network.networkName, onBack });

  // Before the data is read, an empty object takes its place, so `form` exists even while the
  // cover card is still loading.
  const form = titleForm(network, query.data ?? {}, typedValues);
  const { showMonitorInfo } = form;
  const confirm = () => {
    const fault = titleFault(typedValues) ?? copyrightFault(typedValues);
    if (fault) return toast.showCenterTips(fault, 3000);
    const { showProjectTeam, showSmartCheck, showPortUnAndDownLink } = form;
    // Tracks all four switches as the form has them, including those that the user left alone.
    const switches = { showProjectTeam, showSmartCheck, showPortUnAndDownLink, showMonitorInfo };
    trackEvent(eventRecords.evSaveDeliveryReportConfig, switches, { network });
    save.run();
  };
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button type="primary" loading={save.isBusy} onPress={confirm}>
          {t(save.isBusy ? 'deliveryReport.saving' : 'common.save')}
        </Button>
      }
    >
      <Reading
        query={query}
        loading={<Skeleton kind="form" rows={8} />}
        failure={t('deliveryReport.getPartReportFail')}
      >
        {(info) => (
          <CoverCard
            network={network}
            form={form}
            deliveryTime={info.deliveryTime ?? new Date()}
            onChange={(changes) => {
              // What a colleague stores after this, the user hasn't seen.
              if (typedValues.projectIntroduction === undefined) unsaved.seenIntroductions = [form.projectIntroduction];
              // Only changes made before the introduction is first edited update
              // `seenIntroductions`. If the user types 'a' and then 'ab', it keeps the text that
              // was shown before the 'a'.
              changeValues(changes);
            }}
          />
        )}
      </Reading>
      <LogoCard network={network} typedValues={typedValues} onChange={changeValues} />
      <TeamRows network={network} />
      <DeviceRows network={network} />
      {Constant.isIntlVersion() ? null : <CameraRows network={network} isShown={!query.data || showMonitorInfo} />}
    </Screen>
  );
}
