/*
 * Joins reading, editing and deleting a wired network on one page. The ports are read once and go
 * to the form, which does its own saving, while deletion lives here because its button is in the
 * header. Both writes work on one draft object and carry the route's key as their name, so neither
 * runs beside the other and each knows how far an earlier try came. The form reports unsaved input
 * through `setUnsaved`, which feeds the way back, and after either write `showProgress` takes
 * over.
 */
import { useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { askBefore } from '#/components/overlay/askBefore';
import { tell } from '#/components/overlay/tell';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { type Unsaved, useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { SceneQuestionModal } from '#/features/sceneConfig';
import { udfineItemStartId } from '#/model/scene/config/sceneDefaults';
import { mayWrite } from '#/model/share/isShared';
import { followChange } from '../area/followChange';
import { planKey } from '../area/readPlan';
import { readMemberPorts } from './readPorts';
import { type Draft, neighboursOf, removeWired } from './saveWired';
import { withUnlisted } from './unlisted';
import { WiredForm } from './WiredForm';

/**
 * Lets the user add, edit or delete a wired network. Reads the ports first, and then shows the form. The network can't
 * be deleted while others share its VLAN.
 */
export default function SmartSceneLineNetConfig({ route }: ScreenProps<'SmartSceneLineNetConfig'>) {
  const t = I18n.t;
  const { params, key } = route;
  const { network, isEdit, initState, applicationList } = params;
  // Some VLANs of wired networks aren't listed as such, but are taken, too.
  const [allBusinesses] = useState(() => withUnlisted(params.networkVlanDhcpList, params.allItemList));
  // Kept in a ref because the writes fill in this object in place. A fresh object on each render
  // would forget what a failed try has already sent.
  const draft = useRef<Draft>({});
  // The form keeps its first data, even if it is read again.
  const firstData = useRef<Awaited<ReturnType<typeof readMemberPorts>>>(undefined);
  // The route's key is part of the query's key, so opening the page anew reads the ports anew
  // instead of taking those of an earlier visit.
  const query = useRead(['ports of a wired business', network.lnid, key], async () => {
    // If the read fails, nothing is assigned, so a retry really reads again. After a success,
    // later reads return the same object.
    firstData.current ??= await readMemberPorts(network, allBusinesses, applicationList);
    return firstData.current;
  });
  const [isHelpOpen, setHelpOpen] = useState(!!params.isFirstEnter);
  const [unsaved, setUnsaved] = useState<Unsaved>(false);

  const showProgress = (startSetTime: number) => followChange(params, startSetTime);
  const remove = useWrite(() => removeWired(params, draft.current), planKey(network), showProgress, { name: key });
  const pressDelete = () => {
    trackEvent(eventRecords.evClickDelSmartSceneLineItem, {}, { network });
    // Looks in the extended list, so a network that shares the VLAN counts even if it isn't listed
    // as a wired one. With any neighbour the method ends at the notice, and nothing is deleted.
    const neighbours = neighboursOf(initState, allBusinesses);
    if (neighbours.length) {
      const message = t('NetSceneSmart.moveFirst', { vlan: initState.vlan, names: listed(neighbours) });
      return tell('common.notice', message);
    }
    askBefore(
      { title: t('netInfo.deleteWifi', { name: initState.workName }), message: t('NetSceneSmart.deleteWiredTip') },
      () => remove.run(),
    );
  };
  // Only an exact `false` locks the page. If `mayWrite` gives `undefined`, the form stays
  // editable.
  const isReadOnly = params.onlyRead || mayWrite(network) === false;
  const isAddedByUser = initState.keyId >= udfineItemStartId;
  const canDelete = isEdit && isAddedByUser && !isReadOnly;
  // During a deletion, `unsaved` is masked, since edits to a network that is being deleted aren't
  // worth a question on the way back.
  useHeader({
    title: t(`pageSceneLineNetItem.${isEdit ? 'edit' : 'add'}WiredNet`),
    subtitle: network.networkName,
    onBack: useWayBack(route, !remove.isBusy && unsaved),
    right: [
      { label: t('components.help'), icon: 'yiwen', onPress: () => setHelpOpen(true) },
      ...(canDelete
        ? [{ label: t('common.delete'), icon: 'shanchu', onPress: pressDelete, disabled: remove.isBusy }]
        : []),
    ],
  });
  return (
    <>
      <ReadingScreen query={query} failure={t('pageSceneConfig.initializingFail')}>
        {(situation) => (
          <WiredForm
            params={{ ...params, allItemList: allBusinesses }}
            situation={situation}
            draft={draft.current}
            name={key}
            onDone={showProgress}
            onEdit={setUnsaved}
          />
        )}
      </ReadingScreen>
      <SceneQuestionModal
        network={network}
        questionModal={isHelpOpen ? 'lineNet' : ''}
        onClosed={() => setHelpOpen(false)}
      />
    </>
  );
}
