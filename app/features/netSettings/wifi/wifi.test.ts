/*
 * Exercises the reading, form and saving code of the Wi-Fi settings, from whole saves against a
 * simulated network down to single rules on plain SSID lists. The first half signs in to the
 * simulator, opens an SSID as a form, saves it through `saveSsid`, `deleteSsid` or `changeWifis`,
 * and then compares what the cloud and the devices hold. A faulty line between app and simulator
 * refuses requests or drops answers, which shows how a repeated save recovers. These tests share
 * one simulated world, so many of them put back the SSID lists and documents they have changed,
 * and their order matters. The second half mostly passes hand-made SSIDs straight to the helpers
 * and needs no network.
 */
import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { hasProgramsOf, initSmartScene } from '#/model/scene/smart/initSmartScene';
import { getWireless } from '#/model/settings/getWireless';
import { formatHomeWifiConfig, type HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { wifi } from '#/platform/wifi';
import { readCurrentSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { changeWifis, readWifi } from './changeWifis';
import { nameNetworksLeftByGuests, warnOfSharingWithGuests } from './guestVlans';
import {
  type HomeWifiForm,
  homeFaultsOf,
  homeFormOf,
  homeSsidsOf,
  isNameDerived,
  withEdits,
  withName,
} from './homeForm';
import { setMainSsid } from './mainSsid';
import { saveHomeWifi } from './saveHomeWifi';
import { deleteSsid, type SsidDraft, saveSsid, withForm } from './saveSsid';
import { changesOf, faultsOf, formOf, mayUseNat, newForm, type SsidForm } from './ssidForm';
import { checkHomeSsidList, hasGuestNumber, isGuestSsid, mayDelete, whyFull, withChanges } from './ssids';

const sim = useSimulator({ speed: 100 });
/**
 * A test sets `line.fault` to a function that sees each request. It returns undefined to let the
 * request pass, 'lost' to deliver it but drop the answer, 'cut' to keep it from arriving, or an
 * object that serves as the answer. `mend()` ends the fault, so a test that forgets it would
 * disturb the next one.
 */
const line = useFaultyLine(sim, '/');

// Jest lifts this call above the imports, so the modules under test get the short delay, too. The
// other time helpers stay real through `requireActual`.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  // The argument is ignored: even `commonDelay(0)` waits 60 ms here, which gives work that runs in
  // the background a moment to finish.
  commonDelay: () => new Promise((resolve) => setTimeout(resolve, 60)),
}));

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

describe('a save', () => {
  // Two records of the same site: `cloud` works through the cloud and `local` on site. Writing
  // through one and reading through the other proves that a change has reached both sides. Tests
  // that need other device types spread `cloud` into a new record, so that this shared one keeps
  // its own.
  let cloud: NetworkRecord;
  let local: NetworkRecord;
  const nameOf = ({ ssidName }: Ssid) => ssidName;
  // Finds the first SSID whose name contains the text, so `staff` also matches 'Staff, 2nd floor'.
  // The cast hides a missing SSID, which then shows up only where its fields are used.
  const named = (name: string) => (list: Ssid[]) => list.find(({ ssidName }) => ssidName.includes(name)) as Ssid;
  const [staff, guests] = [named('Staff'), named('Guest')];
  // On site, reads and writes are told apart by the command in the body. The tests of cloud saves
  // go by method and route instead.
  const isWrite = ({ data }: { data: object }) => JSON.stringify(data).includes('acConfig.set');
  // Answers the first request to a matching route with an error and lets later ones through. Each
  // call has its own `isOver`, so every use starts anew. A save under this fault succeeds only if
  // it tries again.
  const busyOnce = (route: RegExp) => {
    let isOver = false;
    return (request: SentRequest) => {
      if (isOver || !route.test(request.route)) return undefined;
      isOver = true;
      return { code: 9, msg: 'busy' };
    };
  };

  beforeAll(async () => {
    await signIn();
    cloud = networkOf(sim, 'harborview0001');
    await perpareCommonData(cloud, true, false);
    local = await onSite(sim, 'harborview0001');
  });

  // The networks are given as functions because Jest builds this table before `beforeAll` has
  // filled `cloud` and `local`. Plain values would be undefined in both rows.
  test.each([
    ['on site', 'Staff', () => local, false],
    ['through the cloud', 'Guest', () => cloud, true],
  ])('%s reaches devices and cloud, and keeps what others change meanwhile', async (_, own, network, fromNimbo) => {
    const { ssidName, password = '' } = named(own)(await readWifi(local, false));
    // The phone joins one of the site's Wi-Fis first, since the save on site talks to the devices
    // over it. On site that is the very Wi-Fi whose password changes below.
    await wifiFindAndConnect(ssidName, password);
    const openedSsids = await readWifi(network(), fromNimbo);
    const ssid = staff(openedSsids);
    // Quotes, an apostrophe and an ampersand have to survive the way to the devices and back. The
    // flag makes the password differ between the two rows, so the second row can't pass with what
    // the first one has left.
    const form = { ...formOf(ssid), password: `It's "${fromNimbo}" & 2027` };
    const name = `Added meanwhile ${fromNimbo}`;
    const added = { ssidName: name, password: 'welcome-2027', relatedRadio: '1' };
    // This comes after `openedSsids` was read, so that list is out of date by now. Writing it back
    // as a whole would drop the added Wi-Fi.
    await changeWifis(cloud, true, (currentSsids) => withChanges(currentSsids, undefined, added));
    await initSmartScene(network(), fromNimbo);
    // Without this check the one after the save would prove nothing, as the programmes might not
    // have been loaded at all.
    expect(hasProgramsOf(network(), fromNimbo)).toBe(true);
    // `changeWifis` is given a function, not a list, so the edit is applied to the SSIDs as they
    // are at that moment. `changesOf` compares the form with the opened one, so only the password
    // is carried over.
    await changeWifis(network(), fromNimbo, (currentSsids) =>
      withChanges(currentSsids, ssid, changesOf(form, formOf(ssid), fromNimbo)),
    );
    // The network's page asks again which of its programmes are in use, such as the guests' Wi-Fi.
    expect(hasProgramsOf(network(), fromNimbo)).toBe(false);
    for (const list of [await readWifi(cloud, true), await readWifi(local, false)]) {
      expect(staff(list).password).toBe(form.password);
      expect(list.map(nameOf)).toContain(name);
    }
  });

  test('succeeds if the devices have it, even without an answer', async () => {
    const otherSsid = guests(await readWifi(local, false));
    const change = (password: string) => (currentSsids: Ssid[]) => withChanges(currentSsids, otherSsid, { password });
    // The write arrives and only its answer is missing. The call still has to resolve, so it must
    // find out by itself that the devices have the change.
    line.fault = (request) => (isWrite(request) ? 'lost' : undefined);
    await changeWifis(local, false, change('answer lost'));
    // Here the write itself doesn't get through, so the same call has to fail rather than report
    // success.
    line.fault = (request) => (isWrite(request) ? 'cut' : undefined);
    await expect(changeWifis(local, false, change('never sent'))).rejects.toThrow();
    line.mend();
    // Another try writes nothing if the change is there.
    await changeWifis(local, false, change('answer lost'));
    expect(line.requests.filter(isWrite)).toEqual([]);
    // The cloud shows the password of the first call, so nothing of the one that was cut has
    // slipped in.
    expect(guests(await readWifi(cloud, true)).password).toBe('answer lost');
  });

  // The rows differ in the access points online and in the last VLAN. The second row thus moves to
  // a VLAN that the first one hasn't used.
  test.each([
    ['this tool', { vanloApOnline: 2 }, 45],
    ['the project’s page alone', { kumaApOnline: 2 }, 46],
  ])('that moves guests, made by %s, to another VLAN keeps them blocked', async (_, mixSceneData, vlan) => {
    const network = { ...cloud, mixSceneData } as NetworkRecord;
    const site = sim.world.networks.find(({ lnid }) => lnid === cloud.lnid);
    const ssid = guests(await readWifi(network, true));
    const before = formOf(ssid, isGuestSsid(network, ssid));
    // Starts with the guests' present VLAN blocked. The form keeps the VLAN as text while the
    // block list holds numbers, hence the conversion.
    Object.assign(site?.documents ?? {}, { vlanAcl: { rejectLanVlanIds: [Number(before.vlanId)] } });
    // One draft stands for one open form and is passed to each of its saves. `saveSsid` notes in
    // `earlierTries` what it has sent, so a later save can tell its own changes from those of
    // other users.
    const draft: SsidDraft = { ssid, before, earlierTries: [] };
    const move = (vlanId: number) => saveSsid(network, true, draft, { ...before, vlanId: `${vlanId}` });
    // The first request to this route is refused once. The move to VLAN 47 must nevertheless end
    // with 47 blocked in place of the old VLAN.
    line.fault = busyOnce(/acl\/config/);
    await move(47);
    expect(site?.documents.vlanAcl.rejectLanVlanIds).toEqual([47]);
    // Now the Wi-Fi moves but the block can't follow. The error has to say both: that the Wi-Fi is
    // saved, and that its guests can reach other networks.
    line.fault = ({ route }) => (/acl\/change/.test(route) ? 'cut' : undefined);
    await expect(move(vlan)).rejects.toThrow(/saved, but its guests can reach/);
    line.mend();
    // The Wi-Fi is already in this VLAN from the failed try, so comparing the SSID alone would
    // find nothing to do. The block still has to be made up for: the list goes from 47 to 45 in
    // the first row, to 46 in the second.
    await move(vlan);
    expect(site?.documents.vlanAcl.rejectLanVlanIds).toEqual([vlan]);
  });

  test('keeps the other networks open for guests if a user has opened them', async () => {
    const site = sim.world.networks.find(({ lnid }) => lnid === cloud.lnid);
    // An empty block list stands for a user who has opened the other networks to guests.
    Object.assign(site?.documents ?? {}, { vlanAcl: { rejectLanVlanIds: [] } });
    const ssid = guests(await readWifi(cloud, true));
    const before = formOf(ssid, isGuestSsid(cloud, ssid));
    const draft: SsidDraft = { ssid, before, earlierTries: [] };
    const save = (changes: Partial<SsidForm>) => saveSsid(cloud, true, draft, { ...before, ...changes });
    // Saving a name or a password mustn't block the guests again, as neither touches the VLAN.
    // Only the move to 47 below adds a block, for the new VLAN.
    await save({ ssidName: 'Guest lounge' });
    await save({ password: 'lounge-2027' });
    expect(site?.documents.vlanAcl.rejectLanVlanIds).toEqual([]);
    await save({ vlanId: '47' });
    expect(site?.documents.vlanAcl.rejectLanVlanIds).toEqual([47]);
    // Saves the form as it was opened, to take back the name, password and VLAN of the saves
    // above.
    await save({});
  });

  test('keeps the guest page of a renamed Wi-Fi, and gives a new one none', async () => {
    const kuma = { ...cloud, tenantName: 'Brightline Networks', mixSceneData: { kumaApOnline: 2 } } as NetworkRecord;
    const site = sim.world.networks.find(({ lnid }) => lnid === cloud.lnid);
    // The index in this list is the SSID's number, so nine entries cover 0 to 8, and the guests'
    // SSID is at 8. `Array.from` makes nine separate objects; with one shared object, a change at
    // one index would show at all the others.
    const portal = Array.from({ length: 9 }, () => ({ portalId: '7', ssid: 'Earlier' }));
    Object.assign(site?.documents ?? {}, { portal });
    const ssid = guests(await readWifi(kuma, true));
    const before = formOf(ssid);
    const draft: SsidDraft = { ssid, before, earlierTries: [] };
    await saveSsid(kuma, true, draft, { ...before, ssidName: 'Visitors' });
    // The entry follows the new name but keeps its page '7'.
    expect(portal[8]).toMatchObject({ portalId: '7', ssid: 'Visitors' });
    await saveSsid(kuma, true, draft, before);
    // A draft without `ssid` means a new Wi-Fi. The entry at its number still holds page '7' under
    // the name 'Earlier', and the new Wi-Fi must not inherit it: the page is emptied and the name
    // replaced.
    await saveSsid(kuma, true, { earlierTries: [] }, { ...newForm(), ssidName: 'Bar', password: 'welcome-2026' });
    const bar = named('Bar')(await readWifi(kuma, true));
    expect(portal[Number(bar.wlanId)]).toMatchObject({ portalId: '', ssid: 'Bar' });
    await deleteSsid(kuma, true, bar);
  });

  // The VLAN's name is given as a function of the Wi-Fi's name, which is known only once the list
  // has been read. In the first row both names are equal and the VLAN follows; in the second
  // 'Reception' belongs to the VLAN alone and stays through three renames.
  test.each([
    ['the Wi-Fi’s own', (ssidName: string) => ssidName, ['Foyer', 'Foyer bar', 'Foyer']],
    ['another one', () => 'Reception', ['Reception', 'Reception', 'Reception']],
  ])('that renames a Wi-Fi renames its VLAN, too, if its name is %s', async (_, vlanNameFor, vlanNames) => {
    const documents = sim.world.networks.find(({ lnid }) => lnid === cloud.lnid)?.documents ?? {};
    const ssid = guests(await readWifi(cloud, true));
    const before = formOf(ssid, isGuestSsid(cloud, ssid));
    documents.vlanNames = { [before.vlanId]: vlanNameFor(before.ssidName) };
    const draft: SsidDraft = { ssid, before, earlierTries: [] };
    // Returns the VLAN's name as stored after the save, not the one the app believes in. The same
    // draft serves all renames, as in a form that stays open.
    const renameTo = async (ssidName: string) => {
      await saveSsid(cloud, true, draft, { ...before, ssidName });
      return documents.vlanNames[before.vlanId];
    };
    const names = [await renameTo('Foyer')];
    // The name has arrived, but not the answer.
    line.fault = ({ route, data }) =>
      /vlan/i.test(route) && JSON.stringify(data).includes('Foyer bar') ? 'lost' : undefined;
    // This save resolves although the answer about the VLAN's name is lost. The rename after it
    // must still recognise 'Foyer bar' as the Wi-Fi's own name, or the VLAN would keep it.
    names.push(await renameTo('Foyer bar'));
    line.mend();
    names.push(await renameTo('Foyer'));
    expect(names).toEqual(vlanNames);
    // The Wi-Fi gets its old name back and the VLAN names are dropped, as later tests look for the
    // guests' Wi-Fi by its name.
    await renameTo(before.ssidName);
    documents.vlanNames = undefined;
  });

  test('that renames or deletes the phone’s Wi-Fi joins it again, or another one', async () => {
    const ownSsid = staff(await readWifi(local, false));
    // The phone has to be on the Wi-Fi that is about to change, otherwise there would be nothing
    // to join again.
    await wifiFindAndConnect(ownSsid.ssidName, ownSsid.password ?? '');
    await changeWifis(local, false, (currentSsids) =>
      withChanges(currentSsids, ownSsid, { ssidName: 'Staff, 2nd floor' }),
    );
    expect(await readCurrentSsid()).toBe('Staff, 2nd floor');
    // Removes the SSID by its number, since its name is no longer the one in `ownSsid`.
    await changeWifis(local, false, (currentSsids) => currentSsids.filter(({ wlanId }) => wlanId !== ownSsid.wlanId));
    expect(await readCurrentSsid()).not.toBe('Staff, 2nd floor');
    // The phone should end up on the first remaining Wi-Fi that isn't named for guests, not on the
    // guests' one.
    const another = (await readWifi(local, false)).find(({ ssidName }) => !/Guest/.test(ssidName)) as Ssid;
    expect(await readCurrentSsid()).toBe(another.ssidName);

    // The cloud has answered by then, so the save doesn't wait for the phone.
    await changeWifis(cloud, true, (currentSsids) => withChanges(currentSsids, another, { ssidName: 'Staff again' }));
    // The save has resolved before the phone has joined again, so the name is asked for repeatedly
    // instead of once.
    expect(await poll(readCurrentSsid, (ssid) => ssid === 'Staff again', { every: 50, tries: 50 })).toBeTruthy();
  });

  describe('whose result is unknown', () => {
    const isPost = ({ method, route }: { method: string; route: string }) => method === 'POST' && /wifi$/.test(route);
    // Makes a save fail with its result unknown. Requests pass until the first write; that one
    // arrives but its answer is lost, and everything after it is cut. So the save can't read the
    // list to see whether the write got through, and has to reject although the SSID has changed.
    const loseAnswerOf = async (save: () => Promise<unknown>) => {
      let isCut = false;
      line.fault = (request) => {
        if (isCut) return 'cut';
        isCut = isPost(request);
        return isCut ? 'lost' : undefined;
      };
      await expect(save()).rejects.toThrow();
      line.mend();
    };
    const onAir = async () => (await readWifi(cloud, true)).map(nameOf);

    test('is corrected by the next one', async () => {
      const others = await onAir();
      const form = { ...newForm(), ssidName: 'Crew', password: 'crew, 2027' };
      const draft: SsidDraft = { earlierTries: [] };
      await loseAnswerOf(() => saveSsid(cloud, true, draft, form));
      // 'Crew' is on the air by now, though its save has failed. With the same draft, the next
      // save has to turn it into 'Team' and not add a second Wi-Fi, so the list ends with 'Team'
      // alone after the others.
      await saveSsid(cloud, true, draft, { ...form, ssidName: 'Team', password: 'team, 2027' });
      expect(await onAir()).toEqual([...others, 'Team']);

      const ssid = named('Team')(await readWifi(cloud, true));
      const before = formOf(ssid);
      // After a lost rename to 'Personnel', the user types either a third name or the opened one
      // again. The second case is the harder one: compared with the opened form nothing has
      // changed, and only the earlier try shows that there is something to write.
      for (const ssidName of ['People', 'Team']) {
        const draft: SsidDraft = { ssid, before, earlierTries: [] };
        await loseAnswerOf(() => saveSsid(cloud, true, draft, { ...before, ssidName: 'Personnel' }));
        // A name that is typed back has to be saved, too.
        expect(Object.keys(changesOf(before, before, true, draft.earlierTries))).toEqual(['ssidName']);
        await saveSsid(cloud, true, draft, { ...before, ssidName });
        expect(await onAir()).toEqual([...others, ssidName]);
        // Back to 'Team', so that the next round starts from the SSID that `before` describes.
        await saveSsid(cloud, true, draft, before);
      }
      await deleteSsid(cloud, true, ssid);
      expect(await onAir()).toEqual(others);
    });
  });

  test('that deletes a Wi-Fi ends its client filter, or says that the next Wi-Fi gets it', async () => {
    const form = { ...newForm(), ssidName: 'Tills', password: 'tills, 2027' };
    // Each call uses a fresh draft, so the new Wi-Fi counts as the work of another form and not as
    // a repeated try.
    const add = async () => {
      await saveSsid(cloud, true, { earlierTries: [] }, form);
      return named('Tills')(await readWifi(cloud, true));
    };
    const removedSsid = await add();
    const lan = sim.world.lans.find(({ id }) => id === 'hotel');
    // A filter refers to a number and not to a name. A filter that outlives its Wi-Fi therefore
    // applies to whichever Wi-Fi gets the number next.
    const filter = { wlanId: removedSsid.wlanId, type: 'allow', macList: [{ mac: 'AA:BB:CC:DD:EE:01', name: 'Till' }] };
    Object.assign(lan?.documents ?? {}, { ssidMacFilter: { list: [filter] } });
    line.fault = ({ method, route }) =>
      method === 'PUT' && /mac_filter/.test(route) ? { code: 9, msg: 'Not now' } : undefined;
    // The SSID is removed, then its filter is refused. The message has to name the deleted Wi-Fi
    // and pass on the device's reason, so the user knows that only half is done.
    await expect(deleteSsid(cloud, true, removedSsid)).rejects.toThrow(/Tills is deleted.*Not now/);
    line.mend();
    // The Wi-Fi is already gone, and deleting it once more has to succeed and end the filter that
    // was left.
    await deleteSsid(cloud, true, removedSsid);
    expect(lan?.documents.ssidMacFilter.list.filter(({ type }: { type: string }) => type === 'allow')).toEqual([]);
    // The next Wi-Fi doesn't get the filter of one that was deleted elsewhere either.
    Object.assign(lan?.documents ?? {}, { ssidMacFilter: { list: [filter] } });
    // Adding takes up the case from the other end: the filter for the free number is in place
    // before the Wi-Fi comes, and the save has to remove it.
    const nextSsid = await add();
    expect(lan?.documents.ssidMacFilter.list.filter(({ type }: { type: string }) => type === 'allow')).toEqual([]);
    await deleteSsid(cloud, true, nextSsid);
  });

  test('that deletes the guests’ Wi-Fi lets others in its VLAN reach the other networks', async () => {
    const site = sim.world.networks.find(({ lnid }) => lnid === cloud.lnid);
    const wireless = () => sim.world.lans.find(({ id }) => id === 'hotel')?.documents.wireless;
    // A deep copy, since the next line changes the SSIDs in place. A second reference to the list
    // would change with them and couldn't restore anything.
    const savedSsids = structuredClone(wireless().ssidList);
    // Puts every SSID into VLAN 45, which is blocked for the guests' sake. Once their Wi-Fi is
    // deleted, the others would be cut off for no reason, so 45 leaves the list. VLAN 99 has
    // nothing to do with it and stays.
    for (const ssid of wireless().ssidList) ssid.vlanId = '45';
    Object.assign(site?.documents ?? {}, { vlanAcl: { rejectLanVlanIds: [45, 99] } });
    await deleteSsid(cloud, true, guests(await readWifi(cloud, true)));
    expect(site?.documents.vlanAcl.rejectLanVlanIds).toEqual([99]);
    wireless().ssidList = savedSsids;
  });

  test('that deletes or changes a Wi-Fi doesn’t touch one that another user has put in its place', async () => {
    const add = async (ssidName: string) => {
      await saveSsid(cloud, true, { earlierTries: [] }, { ...newForm(), ssidName, password: 'welcome-2026' });
      return named(ssidName)(await readWifi(cloud, true));
    };
    const bar = await add('Bar');
    const before = formOf(bar);
    const draft: SsidDraft = { ssid: bar, before, earlierTries: [] };
    // The filter can't be read or written, so the deletion stops halfway: 'Bar' is off the air,
    // and the user is asked to try once more.
    line.fault = ({ route }) => (/mac_filter/.test(route) ? { code: 9, msg: 'Not now' } : undefined);
    await expect(deleteSsid(cloud, true, bar, draft)).rejects.toThrow('once more');
    line.mend();
    const crew = await add('Crew');
    // The number of 'Bar' is free again and goes to 'Crew'. From here on, a deletion that goes by
    // number alone would hit the wrong Wi-Fi.
    expect(crew.wlanId).toBe(bar.wlanId);
    // This draft knows that 'Bar' has already been removed, so the repeated deletion finishes
    // quietly and leaves 'Crew' alone.
    await deleteSsid(cloud, true, bar, draft);
    // Another form can't know whether it was renamed.
    await expect(deleteSsid(cloud, true, bar)).rejects.toThrow('Somebody else');
    // A change is refused for the same reason as a deletion: with no earlier tries, the form can't
    // claim the SSID that now has its number.
    const moved = saveSsid(cloud, true, { ssid: bar, before, earlierTries: [] }, { ...before, vlanId: '46' });
    await expect(moved).rejects.toThrow('Somebody else');
    expect(named('Crew')(await readWifi(cloud, true))).toEqual(crew);
    await deleteSsid(cloud, true, crew);
  });

  test('moves limits and routes along to the new VLAN, also to guests, but not after a refusal', async () => {
    const { documents = {} } = sim.world.networks.find(({ lnid }) => lnid === cloud.lnid) ?? {};
    const wireless = () => sim.world.lans.find(({ id }) => id === 'hotel')?.documents.wireless;
    const savedSsids = structuredClone(wireless().ssidList);
    await deleteSsid(cloud, true, guests(await readWifi(cloud, true)));
    // Each Wi-Fi has a VLAN of its own at first. Moving 'Bar' to 47 thus makes it share one with
    // 'Cafe', while 46 is free.
    const vlans = { Bar: '45', Cafe: '47' };
    for (const [ssidName, vlanId] of Object.entries(vlans)) {
      await saveSsid(cloud, true, { earlierTries: [] }, { ...newForm(), ssidName, vlanId, password: 'welcome-2026' });
    }
    // One limit per VLAN, covering the hosts 2 to 254 of its subnet. The rate equals the old
    // VLAN's number, so a limit that has moved can still be recognised: Bar's stays 45 wherever
    // its range goes.
    documents.flowPolicies = Object.entries(vlans).map(([comment, vlan]) => {
      const [ipStart, ipEnd] = [2, 254].map((last) => `192.168.${vlan}.${last}`);
      return {
        isEnable: true,
        mode: 'shared',
        intf: 'br-allwan',
        comment,
        ipStart,
        ipEnd,
        maxAllDownRate: Number(vlan),
      };
    });
    documents.policyRoutes = [{ wanAlias: 'WAN1', lanIp: '192.168.45.1', lanMask: '255.255.255.0' }];
    const ssid = named('Bar')(await readWifi(cloud, true));
    const before = formOf(ssid);
    const draft: SsidDraft = { ssid, before, earlierTries: [] };
    // The Wi-Fi itself is refused here, so limits and routes must not have moved yet. They are
    // taken as the reference for the comparison below.
    line.fault = ({ method, route }) =>
      method === 'POST' && /wifi$/.test(route) ? { code: 9, msg: 'Not now' } : undefined;
    await expect(saveSsid(cloud, true, draft, { ...before, vlanId: '47' })).rejects.toThrow('Not now');
    line.mend();
    // In a VLAN with others its limit ends. It comes back with the Wi-Fi.
    const limits = documents.flowPolicies;
    // Now the Wi-Fi and the limits go through and only the route is refused. One limit is left,
    // that of 'Cafe', since Bar's would also have slowed the clients of 'Cafe' in VLAN 47.
    line.fault = ({ method, route }) =>
      method !== 'GET' && /routemap/.test(route) ? { code: 9, msg: 'Not now' } : undefined;
    await expect(saveSsid(cloud, true, draft, { ...before, vlanId: '47' })).rejects.toThrow('Not now');
    expect(documents.flowPolicies).toHaveLength(1);
    line.mend();
    // Going back to the opened form must restore the limit that the failed move has ended,
    // although the devices no longer hold it.
    await saveSsid(cloud, true, draft, before);
    expect(documents.flowPolicies).toEqual(expect.arrayContaining(limits));
    // To a free VLAN both move along, even as the Wi-Fi becomes the guests': the limit's range and
    // the route now lie in subnet 46, and the rate is still 45.
    await saveSsid(cloud, true, draft, { ...before, vlanId: '46', isGuest: true });
    expect(documents.flowPolicies).toContainEqual(
      expect.objectContaining({ comment: 'Bar', ipStart: '192.168.46.2', maxAllDownRate: 45 }),
    );
    expect(documents.policyRoutes).toMatchObject([{ lanIp: '192.168.46.1' }]);
    Object.assign(documents, { flowPolicies: [], policyRoutes: [] });
    wireless().ssidList = savedSsids;
  });

  test('that gives a Wi-Fi to guests blocks them from other networks, and keeps its client filter', async () => {
    const site = sim.world.networks.find(({ lnid }) => lnid === cloud.lnid);
    const documents = () => sim.world.lans.find(({ id }) => id === 'hotel')?.documents ?? {};
    const savedSsids = structuredClone(documents().wireless.ssidList);
    // Takes the first SSID that doesn't have the guests' number, so that giving it to guests means
    // a change of number.
    const ssid = (await readWifi(cloud, true)).find((otherSsid) => !hasGuestNumber(otherSsid)) as Ssid;
    const before = formOf(ssid);
    const till = { type: 'allow', macList: [{ mac: 'AA:BB:CC:DD:EE:01', name: 'Till' }] };
    const list = [{ wlanId: ssid.wlanId, ...till }];
    documents().ssidMacFilter = { list };
    // Becoming a guests' Wi-Fi changes the SSID's number to 8, and what refers to the old number
    // has to follow.
    const form = { ...before, isGuest: true, vlanId: '46' };
    // The guests' Wi-Fi of another user doesn't get its filter.
    await expect(saveSsid(cloud, true, { ssid, before, earlierTries: [] }, form)).rejects.toThrow(
      'already has a guest',
    );
    // The refusal must come before the filter is touched. Otherwise the filter would already sit
    // at number 8, on somebody else's Wi-Fi.
    expect(documents().ssidMacFilter.list).toEqual(list);
    await deleteSsid(cloud, true, guests(await readWifi(cloud, true)));
    // With number 8 free, the save goes through even though the filter's route is busy at first.
    line.fault = busyOnce(/wlan_mac_filter/);
    await saveSsid(cloud, true, { ssid, before, earlierTries: [] }, form);
    line.mend();
    expect(documents().ssidMacFilter.list).toContainEqual({ wlanId: 8, ...till });
    expect(site?.documents.vlanAcl.rejectLanVlanIds).toContain(46);
    // `Object.assign` returns the documents it was given, so this one statement empties the filter
    // and puts back the SSIDs.
    Object.assign(documents(), { ssidMacFilter: { list: [] } }).wireless.ssidList = savedSsids;
  });

  test('works where a home router keeps both bands as "1, 2"', async () => {
    const home = { ...cloud, productTypeCountList: [{ productType: 'PEQ' }] } as NetworkRecord;
    const wireless = () => sim.world.lans.find(({ id }) => id === 'hotel')?.documents.wireless;
    const savedSsids = wireless().ssidList;
    // The bands are usually written '1,2'; the space is the point here. Were the text compared as
    // it stands, the SSID would count as neither band nor both, and a home router's check of its
    // bands could go wrong.
    wireless().ssidList = [{ ...savedSsids[0], relatedRadio: '1, 2' }];
    const [ssid] = await readWifi(home, true);
    if (!ssid) throw new Error('no Wi-Fi');
    const before = formOf(ssid);
    await saveSsid(home, true, { ssid, before, earlierTries: [] }, { ...before, password: 'birch, 2027' });
    expect(wireless().ssidList).toMatchObject([{ password: 'birch, 2027' }]);
    wireless().ssidList = savedSsids;
  });

  test('keeps what another user has changed since, and a late change of the same is refused', async () => {
    const openedSsids = await readWifi(cloud, true);
    const onDevices = () => sim.world.lans.find(({ id }) => id === 'hotel')?.documents.wireless.ssidList as Ssid[];
    // The answer reports success but holds no list. Taken for an empty one, the save would write
    // 'Bar' as the only SSID and delete the others.
    line.fault = ({ method, route }) => (method === 'GET' && /wifi$/.test(route) ? { code: 0 } : undefined);
    const bar = { ssidName: 'Bar', password: 'bar, 2027', relatedRadio: '1,2' };
    // An incomplete answer is no empty list.
    await expect(
      changeWifis(cloud, true, (currentSsids) => withChanges(currentSsids, undefined, bar)),
    ).rejects.toThrow();
    const names = onDevices().map(nameOf);
    line.mend();
    // Changes the devices' data directly, past the app, as another user would. `openedSsids` still
    // has the old password and lacks 'Terrace'.
    staff(onDevices()).password = 'hers, 2027';
    onDevices().push({ ssidName: 'Terrace', wlanId: '7' });
    const save = (ssid: Ssid, password: string) =>
      changeWifis(cloud, true, (currentSsids) => withChanges(currentSsids, ssid, { password }));
    // The opened guests' SSID still matches the current one, so this change is allowed. The other
    // user's password and new Wi-Fi must both survive it.
    await save(guests(openedSsids), 'his, 2027');
    const passwords = () => [guests(onDevices()).password, staff(onDevices()).password];
    expect([passwords(), onDevices().map(nameOf)]).toEqual([
      ['his, 2027', 'hers, 2027'],
      [...names, 'Terrace'],
    ]);
    onDevices().pop();
    // Here the opened password differs from the current one, and the password is just what this
    // save would change. Writing it would undo the other user's work, so it is refused and 'hers,
    // 2027' remains.
    await expect(save(staff(openedSsids), 'too late')).rejects.toThrow('Somebody else');
    expect(passwords()).toEqual(['his, 2027', 'hers, 2027']);
  });

  test('that deletes the phone’s Wi-Fi on one band may leave the phone on the one of the other band', async () => {
    const ssid = (await readWifi(cloud, true)).find((otherSsid) => !hasGuestNumber(otherSsid)) as Ssid;
    const { ssidName, password = '' } = ssid;
    await wifiFindAndConnect(ssidName, password);
    const otherBand = { ssidName, password, relatedRadio: '2' };
    const terrace = { ssidName: 'Terrace', password: 'Terrace-2027', wlanId: '7', relatedRadio: '2' };
    // Ignores the current SSIDs and sets up three: 'Terrace', the phone's Wi-Fi, and a second one
    // with the same name and password on band 2.
    await changeWifis(local, false, () => withChanges([terrace, ssid], undefined, otherBand));
    // The phone changes over so quickly that it never seems to be on no Wi-Fi.
    const currentName = jest.spyOn(wifi, 'getSSID').mockResolvedValue(ssidName);
    // Name and address stay the same throughout, so a save that waits for the phone to leave its
    // Wi-Fi, or takes the unchanged name for a failure, wouldn't resolve.
    const address = jest.spyOn(wifi, 'getIP').mockResolvedValue('192.168.110.2');
    // Deletes the phone's SSID by keeping just band 2, where another SSID has the same name.
    const keepOtherBand = (ssids: Ssid[]) => ssids.filter(({ relatedRadio }) => relatedRadio === '2');
    await expect(changeWifis(local, false, keepOtherBand)).resolves.toBeUndefined();
    // The spies would otherwise report this Wi-Fi to later tests, which ask the phone for its real
    // one.
    currentName.mockRestore();
    address.mockRestore();
  });
});

test('the first Wi-Fi is set in the cloud, and at an older gateway that the cloud doesn’t have', async () => {
  await signIn();
  const cloud = networkOf(sim, 'harborview0001');
  const wanted = { ssidName: 'First & "only"', password: 'welcome 2028' };
  await getWireless(cloud);
  await setMainSsid(cloud, wanted);
  // A function, as a save may replace the document or its list. It reads the first SSID anew from
  // the first LAN.
  const mainOf = () => sim.world.lans[0]?.documents.wireless.ssidList[0];
  expect(mainOf()).toMatchObject(wanted);
  // The phone recognises the network by the names in the list.
  expect(cloud).toMatchObject({ mainSsid: wanted.ssidName, ssidPassword: wanted.password });
  expect(cloud.ssidList?.[0]).toMatchObject(wanted);

  // The phone was on it, and has to join again.
  await commonDelay(0);
  // The rename has thrown the phone off. The calls to the gateway below go over this Wi-Fi, so the
  // phone has to be on it first.
  await wifiFindAndConnect(wanted.ssidName, wanted.password);
  const mainDeviceSn = sim.world.lans[0]?.mainSn;
  // Has just what is needed to sign in at the gateway itself: its serial number and a login. With
  // another serial number, the phone is evidently on a different network, and the save is refused.
  const local = { lnid: cloud.lnid, mainDeviceSn, kestroUserName: 'admin', kestroPassword: 'Network-2026' };
  await expect(setMainSsid({ ...local, mainDeviceSn: 'another' }, wanted)).rejects.toThrow(
    I18n.t('createNet.connectVUAndTryAgain'),
  );
  // An empty password makes the Wi-Fi open: the encryption mode has to change with it, not just
  // the password.
  await setMainSsid(local, { ssidName: 'For all', password: '' });
  expect(mainOf()).toMatchObject({ ssidName: 'For all', encryptionMode: 'open' });
  // With neither a serial number nor a login, and without the cloud's record, no way is left to
  // reach the network.
  await expect(setMainSsid({ lnid: cloud.lnid }, wanted)).rejects.toThrow(I18n.t('createNet.networkCanNotConn'));
});

/**
 * Builds an SSID for the tests on plain lists; its name comes from its number, so results can be
 * compared by name. Band '1' is 2.4 GHz, '2' is 5 GHz, and '1,2' is both. Fields in `more` win
 * over the defaults.
 */
const ssid = (wlanId: number, relatedRadio: string, more: object = {}): Ssid => ({
  ssidName: `Wi-Fi ${wlanId}`,
  password: 'welcome-2026',
  wlanId,
  relatedRadio,
  ...more,
});

describe('a home router', () => {
  const guest = ssid(8, '1,2');

  // In the second row, SSID 2 uses both bands and pushes out SSID 1, which has only one. In the
  // third, SSID 1 does the same to SSID 2. The guests' SSID doesn't compete for a band, and it
  // goes to the end even if it came first.
  test.each([
    [
      [ssid(1, '1'), ssid(2, '2')],
      ['Wi-Fi 1', 'Wi-Fi 2'],
    ],
    [[ssid(1, '1'), ssid(2, '1,2')], ['Wi-Fi 2']],
    [
      [guest, ssid(2, '2'), ssid(1, '1,2')],
      ['Wi-Fi 1', 'Wi-Fi 8'],
    ],
    [
      [ssid(1, '1,2'), guest],
      ['Wi-Fi 1', 'Wi-Fi 8'],
    ],
  ])('has one Wi-Fi for both bands or one for each: %#', (list, names) => {
    expect(checkHomeSsidList(list).map(({ ssidName }) => ssidName)).toEqual(names);
  });

  test.each([
    ['in an office', 'VUX'],
    ['that leads the network', 'PEQ'],
  ])('%s: a new password for one Wi-Fi deletes no other', (_, productType) => {
    // The first product type decides the row: an office device with a home router beside it, or a
    // home router in the lead.
    const productTypeCountList = [{ productType }, { productType: 'PEQ' }];
    const network = { productTypeCountList, masterList: productTypeCountList } as NetworkRecord;
    // This list already breaks the rule of one Wi-Fi per band: SSIDs 1 and 3 both use both bands,
    // and 2 overlaps them. A change of password isn't the moment to enforce it, so all four names
    // must remain.
    const list = [ssid(1, '1,2'), ssid(2, '2'), ssid(3, '1,2'), guest];
    const [firstSsid = guest] = list;
    const before = formOf(firstSsid);
    const form = { ...before, password: 'Other-2027' };
    const saved = withForm(
      network,
      list,
      { ssid: firstSsid, before, earlierTries: [] },
      form,
      changesOf(form, before, true),
    );
    expect(saved.map(({ ssidName }) => ssidName)).toEqual(list.map(({ ssidName }) => ssidName));
  });

  test('refuses two SSIDs on one band, and starts a new one on the free band', () => {
    expect(() => checkHomeSsidList([ssid(1, '2'), ssid(2, '2')])).toThrow(I18n.t('EditNetInfo.hasTheSameRadio'));
    // A new Wi-Fi takes the band that the existing one leaves free. If that one uses both, so does
    // the new one.
    expect(newForm(ssid(1, '1')).relatedRadio).toBe('2');
    expect(newForm(ssid(1, '1,2')).relatedRadio).toBe('1,2');
  });

  // The last column is the number in the message, or empty if there is still room. An office
  // device has room at seven SSIDs and is full at eight. A home router is full much sooner, but
  // one SSID on each band still leaves room.
  test.each([
    ['PEQ', ['1', '2'], ''],
    ['PEQ', ['1', '2', '1,2'], 3],
    ['PEQ', ['1,2', '2'], 2],
    ['VUX', Array(7).fill('1'), ''],
    ['VUX', Array(8).fill('1'), 8],
  ])('has room for fewer SSIDs than others: %s with %j', (productType, radios, most) => {
    const network = { productTypeCountList: [{ productType }] } as NetworkRecord;
    const reason = whyFull(
      network,
      radios.map((radio: string, index: number) => ssid(index + 1, radio)),
    );
    // Takes the first number from the translated message. A reason without a number would be
    // compared as it is and fail, and so would a reason where none is expected.
    expect(reason.match(/\d+/)?.[0] ?? reason).toBe(`${most}`);
  });
});

test('a network keeps one Wi-Fi beside that for guests', () => {
  const [main, otherSsid, guest] = [ssid(1, '1,2'), ssid(3, '1,2'), ssid(8, '1,2')];
  const usual = {} as NetworkRecord;
  const may = (list: Ssid[], removedSsid: Ssid, network = usual) => mayDelete(network, list, removedSsid);
  // Alone, the main Wi-Fi can't go. Nor can it with the guests' beside it, as only that would
  // remain. The guests' Wi-Fi can go at any time here, since the main one stays.
  expect([may([main], main), may([main, guest], main), may([main, guest], guest)]).toEqual([false, false, true]);
  expect(may([main, otherSsid, guest], main)).toBe(true);
  // With only `kuma` access points, it is a Wi-Fi like the others.
  const kuma = { mixSceneData: { kumaApOnline: 2 } } as NetworkRecord;
  // The same two SSIDs as above, but number 8 no longer counts as the guests', so the main Wi-Fi
  // may be deleted.
  expect([may([main, guest], main, kuma), isGuestSsid(kuma, guest)]).toEqual([true, false]);
});

test('guests get neither the only Wi-Fi nor, by accident, the last one', () => {
  // Returns a function, so a case can either be expected to throw or be called for its list. The
  // parameter `ssid` hides the helper of that name inside; undefined means a new Wi-Fi.
  const save = (list: Ssid[], changes: Partial<Ssid>, ssid?: Ssid) => () =>
    withForm({} as NetworkRecord, list, { ssid, earlierTries: [] }, newForm(), changes);
  const [main, otherSsid, guest] = [ssid(1, '1,2'), ssid(3, '1,2'), ssid(8, '1,2')];
  // Giving the only Wi-Fi to guests would leave the network without one of its own, just like
  // deleting it. With a second SSID beside it, the same change is fine.
  expect(save([main], { isGuest: 'true' }, main)).toThrow(I18n.t('netInfo.deleteAllNetTip'));
  expect(save([main, otherSsid], { isGuest: 'true' }, main)()).toHaveLength(2);
  const sevenSsids = [1, 2, 3, 4, 5, 6, 7].map((wlanId) => ssid(wlanId, '1,2'));
  const bar = { ssidName: 'Bar', password: 'welcome-2026', relatedRadio: '1,2' };
  // Numbers 1 to 7 are taken, and 8 is the guests'. An ordinary Wi-Fi would become theirs without
  // the user asking, so it is refused, while one meant for guests may have it. In the last case
  // number 1 is free, so an ordinary Wi-Fi fits again.
  expect(save(sevenSsids, { ...bar, isGuest: 'false' })).toThrow(I18n.t('wifi.onlyGuestsLeft'));
  expect(save(sevenSsids, { ...bar, isGuest: 'true' })()).toHaveLength(8);
  expect(save([...sevenSsids.slice(1), guest], { ...bar, isGuest: 'false' })()).toHaveLength(8);
});

test('a new Wi-Fi replaces that of an earlier try, not another user’s', () => {
  const wanted = { ssidName: 'Terrace', relatedRadio: '1,2', password: 'welcome-2026' };
  const ssidsWith = (password: string) => [ssid(1, '1,2'), ssid(3, '1,2', { ssidName: 'Terrace', password })];
  // Name and password both match what is to be added, so SSID 3 must come from an earlier try. It
  // is replaced and the list stays at two. With another password it belongs to somebody else, and
  // replacing it would lock out that user's clients.
  expect(withChanges(ssidsWith('welcome-2026'), undefined, wanted)).toHaveLength(2);
  expect(() => withChanges(ssidsWith('of somebody else'), undefined, wanted)).toThrow();
});

// Each row gives the changes of an earlier try, then what they have made of the SSID, including
// its new number.
test.each<[string, Partial<Ssid>, Partial<Ssid>]>([
  ['to the guests', { isGuest: 'true' }, { wlanId: 8, isGuest: 'true' }],
  ['on a home router to both bands', { relatedRadio: '1,2' }, { wlanId: 1, relatedRadio: '1,2' }],
])('a Wi-Fi that an earlier try has moved %s is found there', (_, changes, moved) => {
  const [otherSsid, openedSsid] = [ssid(3, '1'), ssid(2, '2')];
  // The opened SSID had number 2 but now has 8 or 1. It has to be recognised by where the changes
  // would have put it. As they are already in place, the list comes back as it was.
  const currentSsids = [otherSsid, { ...openedSsid, ...moved }];
  expect(withChanges(currentSsids, openedSsid, changes)).toEqual(currentSsids);
  // If it is at neither number, it is gone. The error names it instead of adding it anew.
  expect(() => withChanges([otherSsid], openedSsid, changes)).toThrow(openedSsid.ssidName);
});

test('a Wi-Fi that an earlier try has given to guests stays theirs', () => {
  const openedSsid = ssid(3, '1,2');
  const currentSsids = [{ ...openedSsid, wlanId: 8, isGuest: 'true' as const }];
  // Taking back `isGuest` isn't possible once the SSID has moved to number 8. The earlier try is
  // passed as the fourth argument, and the result is a refusal, not a second Wi-Fi at the old
  // number.
  expect(() => withChanges(currentSsids, openedSsid, { isGuest: 'false' }, [{ isGuest: 'true' }])).toThrow(
    'already has a guest',
  );
});

test('saving another Wi-Fi meanwhile is no change of this one', () => {
  const openedSsid = ssid(1, '1,2');
  const limits: Partial<Ssid> = { qosEnable: 'true', downRate: 128 };
  // Fields the opened SSID didn't have come back as 'false' and empty text. Both mean the same as
  // a missing value, so this mustn't be taken for another user's change of the limits.
  const rewritten: Ssid = { ...openedSsid, qosEnable: 'false', downRate: '' };
  expect(withChanges([rewritten], openedSsid, limits)).toEqual([{ ...openedSsid, ...limits }]);
});

test('only what the user has changed is written, and a name can be used once on each band', () => {
  const storedSsid = ssid(1, '1', { encryptionMode: 'wpa_wpa2-psk', upRate: 1000, ishidden: undefined });
  const form = formOf(storedSsid);
  // Only the hidden flag is written. The stored rate of 1000 isn't sent again, so converting it
  // for the form and back can't alter it.
  expect(changesOf({ ...form, ishidden: true }, form, true)).toEqual({ ishidden: 'true' });
  // One whose clients sign in at a server gets a password instead.
  const atServer = formOf(ssid(2, '1', { encryptionMode: 'wpa2-enterprise', password: '' }));
  const password = 'welcome-2026';
  // A password alone wouldn't do: while the encryption mode still asks for a server, clients
  // couldn't use it. So the mode is written along with it.
  expect(changesOf({ ...atServer, password }, atServer, true)).toEqual({ password, encryptionMode: 'wpa_wpa2-psk' });
  const next = { ...newForm(), ssidName: storedSsid.ssidName, password: 'welcome-2026' };
  // The new form's bands overlap band '1' of the stored SSID, so its name is taken there. On band
  // '2' alone the same name is free.
  expect(Object.keys(faultsOf(next, undefined, [storedSsid]))).toEqual(['ssidName']);
  expect(faultsOf({ ...next, relatedRadio: '2' }, undefined, [storedSsid])).toEqual({});
  // VLAN 35 is used by an Internet line and refused when the user moves an SSID there. VLAN 1 is
  // allowed although it is in the list, too. An SSID that is already in 35 isn't held up, since
  // the user hasn't chosen that now.
  const wanVlans = [{ vlanId: 1 }, { vlanId: 35 }];
  const faultsIn = (vlanId: string, editedSsid?: Ssid) =>
    Object.keys(faultsOf({ ...form, vlanId }, editedSsid, [], wanVlans));
  expect([faultsIn('35', storedSsid), faultsIn('1')]).toEqual([['vlanId'], []]);
  expect(faultsIn('35', { ...storedSsid, vlanId: '35' })).toEqual([]);
});

test('Wi-Fis that share a VLAN with guests are named before guests join or leave it', () => {
  const network = {} as NetworkRecord;
  const guests: Ssid = { ssidName: 'Guests', wlanId: 8, vlanId: '20' };
  const crew: Ssid = { ssidName: 'Crew', wlanId: 1, vlanId: '20' };
  // Asks for the warning when 'Bar' is saved in VLAN 20 beside the given SSIDs; `form` overrides
  // this where a case needs it.
  const joined = (form: Partial<SsidForm>, ...otherSsids: Ssid[]) =>
    warnOfSharingWithGuests(network, { ...newForm(), ssidName: 'Bar', vlanId: '20', ...form }, otherSsids);
  expect(joined({ isGuest: true }, crew)).toContain('with Crew.');
  // If 'Bar' isn't for guests but joins their VLAN, it is affected as well and is named after
  // 'Crew'. With no guests there, as in the next case, there is nothing to warn of.
  expect(joined({}, guests, crew)).toContain('with Crew, Bar.');
  expect(joined({}, crew)).toBe('');
  // In VLAN 1 the warning speaks of the user's own network instead of naming Wi-Fis. It concerns
  // guests who are put there, so an ordinary Wi-Fi that joins them in VLAN 1 gets none.
  expect(joined({ isGuest: true, vlanId: '1' }, crew)).toContain('your own network');
  expect(joined({ vlanId: '1' }, { ...guests, vlanId: '1' })).toBe('');
  // When guests leave a VLAN, those who stay behind are named. When 'Crew' leaves, the guests' own
  // Wi-Fi isn't.
  expect(nameNetworksLeftByGuests(network, guests, [crew])).toContain('Crew');
  expect(nameNetworksLeftByGuests(network, crew, [guests])).toBe('');
});

// The VLAN may come as text, as a number or not at all, and a missing one counts as VLAN 1. A
// strict comparison with either type would hide the choice from some networks.
test.each([
  ['text at devices', '1', true],
  ['a number in the cloud', 1, true],
  ['missing', undefined, true],
  ['another', 30, false],
])('bridge or NAT can be chosen in VLAN 1 only: %s', (_, vlanId, isOffered) => {
  expect(mayUseNat(formOf(ssid(1, '1,2', { vlanId })))).toBe(isOffered);
});

test('values that an SSID already has never prevent other changes', () => {
  const storedSsid = ssid(1, '1,2', {
    qosEnable: 'true',
    downRate: 1280,
    upRate: 0,
    wlanQosEnable: 'true',
    wlanUpRate: 5,
  });
  const form = { ...formOf(storedSsid), password: 'another-2026' };
  // The form shows speeds in units of 128 of the stored ones: 1280 becomes '10.0'. A stored 0
  // means no limit and shows as an empty field.
  expect(form).toMatchObject({ downRate: '10.0', upRate: '' });
  // Some devices send booleans instead of text.
  expect(formOf({ ...storedSsid, ishidden: true as never, enable: true as never })).toMatchObject({
    ishidden: true,
    enable: true,
  });
  expect(faultsOf(form, storedSsid, [storedSsid])).toEqual({});
  // As soon as the user changes a speed it is checked, but still only that field. The other stored
  // values remain accepted.
  expect(Object.keys(faultsOf({ ...form, downRate: '0' }, storedSsid, [storedSsid]))).toEqual(['downRate']);
});

test('a speed limit needs a speed in one direction', () => {
  const open = ssid(1, '1,2');
  const faultsWith = (fields: Partial<SsidForm>) => Object.keys(faultsOf({ ...formOf(open), ...fields }, open, [open]));
  // With both fields empty, the fault is shown at both, as either could be filled in. One
  // direction is enough, as the next case shows.
  expect(faultsWith({ qosEnable: true })).toEqual(['upRate', 'downRate']);
  expect(faultsWith({ wlanQosEnable: true, wlanUpRate: '5' })).toEqual([]);
  // An SSID whose limit is already on without any speed passes, because the user hasn't touched
  // it.
  const empty: Ssid = { ...open, qosEnable: 'true' };
  expect(faultsOf(formOf(empty), empty, [empty])).toEqual({});
});

describe('the Wi-Fis of a home', () => {
  // Sorts a flat list into the home's groups and picks one. An empty list still gives a group,
  // from which the tests make the form for a new Wi-Fi.
  const groupOf = (type: HomeWifiGroup['type'], list: Ssid[]) =>
    formatHomeWifiConfig(list).find((group) => group.type === type) as HomeWifiGroup;

  // The places are the numbers for 2.4 GHz and 5 GHz, in this order. A Wi-Fi on both bands uses
  // only the first.
  test.each([
    ['master', true, [1]],
    ['master', false, [1, 2]],
    ['smart', false, [3, 4]],
    // Guests have the higher number on 2.4 GHz.
    ['guest', false, [8, 7]],
  ] as const)('have fixed numbers: %s, on both bands %s', (type, isDualfrequency, places) => {
    const form = { ...homeFormOf(groupOf(type, [])), g2SsidName: 'Home', g5SsidName: 'Home_5G', isDualfrequency };
    const currentSsids = [ssid(places[0], '1,2', { id: 77 })];
    const written = homeSsidsOf(form, type, true, currentSsids);
    expect(written.map(({ wlanId }) => wlanId)).toEqual(places);
    // The SSID that is already at the first place keeps its `id` of 77. A second band is new and
    // has none, so the expected list is cut to one or two entries.
    expect(written.map(({ id }) => id)).toEqual([77, undefined].slice(0, places.length));
    // Through the cloud the numbers are written as numbers, on site as text.
    expect(homeSsidsOf(form, type, false, [])[0]?.wlanId).toBe(`${places[0]}`);
  });

  test('a new Wi-Fi for guests gets the hours of the family’s', () => {
    const hours = { tmngt: { tmmode: 'def', ssidTmngInfo: { mon: [['06:00', '22:00']] } }, supportTmngt: true };
    const form = { ...homeFormOf(groupOf('guest', [])), g2SsidName: 'Guests', isDualfrequency: true };
    // The list has only the family's SSID, so the hours can't come from an earlier guests' Wi-Fi.
    // The new one takes them over, with its own number and guest mark.
    const written = homeSsidsOf(form, 'guest', true, [ssid(1, '1,2', hours)]);
    expect(written).toMatchObject([{ ...hours, wlanId: 8, isGuest: 'true' }]);
  });

  test('a save keeps what another user has changed in the same Wi-Fi', () => {
    const openedForm = homeFormOf(groupOf('master', [ssid(1, '1,2')]));
    const currentGroup = groupOf('master', [ssid(1, '1,2', { ssidName: 'Renamed', password: 'by-a-colleague' })]);
    const form: HomeWifiForm = { ...openedForm, ssid: { ...openedForm.ssid, ishidden: 'true' as const } };
    // `withEdits` carries over only what differs between the opened form and the edited one, here
    // the hidden flag. Name and password come from the current group, although the form still
    // shows the old ones.
    expect(homeSsidsOf(withEdits(currentGroup, openedForm, form), 'master', true, currentGroup.ssidList)).toMatchObject(
      [{ ssidName: 'Renamed', password: 'by-a-colleague', ishidden: 'true' }],
    );
  });

  test('games keep their priority when both bands get another password, or one name', () => {
    const bands = [ssid(1, '1', { xpressEnable: 'false' }), ssid(2, '2', { xpressEnable: 'true' })];
    const openedForm = homeFormOf(groupOf('master', bands));
    const form = { ...openedForm, ssid: { ...openedForm.ssid, password: 'another-2026' } };
    const written = homeSsidsOf(form, 'master', true, bands);
    // The form has one password for both bands, but each band keeps its own priority: 'false' on
    // 2.4 GHz and 'true' on 5 GHz.
    expect(written).toMatchObject(bands.map(({ xpressEnable }) => ({ password: 'another-2026', xpressEnable })));
    // When the two become one SSID, the priority of the 5 GHz band mustn't get lost, so 'false'
    // and 'true' give 'true'.
    const together = homeSsidsOf({ ...form, isDualfrequency: true }, 'master', true, bands);
    expect(together).toMatchObject([{ relatedRadio: '1,2', xpressEnable: 'true' }]);
  });

  test('what the form has sent itself is no other user’s change, and can be taken back', () => {
    const openedForm = homeFormOf(groupOf('master', [ssid(1, '1,2')]));
    const sentForm = { ...openedForm, g2SsidName: 'Personnel', ssid: { ...openedForm.ssid, password: 'sent-2026' } };
    const currentGroup = groupOf('master', [ssid(1, '1,2', { ssidName: 'Personnel', password: 'sent-2026' })]);
    // The current group holds what `sentForm` has written. One form goes on to a third name, the
    // other returns to the opened values. Without the list of sent forms, both would look like a
    // conflict with another user.
    for (const form of [{ ...sentForm, g2SsidName: 'People' }, openedForm]) {
      const { g2SsidName, ssid: written } = withEdits(currentGroup, openedForm, form, [sentForm]);
      expect([g2SsidName, written.password]).toEqual([form.g2SsidName, form.ssid.password]);
    }
  });

  test.each(['guest', 'smart'] as const)('a new Wi-Fi never replaces one that another user has created: %s', (type) => {
    const openedForm = homeFormOf(groupOf(type, []));
    const names = { g2SsidName: 'Visitors', g5SsidName: 'Visitors_5G' };
    const form = { ...openedForm, ...names, ssid: { ...openedForm.ssid, password: 'ours-2026' } };
    const [first, second] = { guest: [8, 7], smart: [3, 4] }[type];
    // Builds a pair as another form may have created it meanwhile, with one name and password for
    // both bands, at the numbers this form would use.
    const groupWith = (ssidName: string, password: string) =>
      groupOf(type, [
        ssid(first as number, '1', { ssidName, password }),
        ssid(second as number, '2', { ssidName: `${ssidName}_5G`, password }),
      ]);
    // Another name shows that the places are taken, so the error quotes it. With equal names the
    // password decides: a different one means that somebody else was there first.
    expect(() => withEdits(groupWith('Friends', 'ours-2026'), openedForm, form)).toThrow('“Friends”');
    expect(() => withEdits(groupWith('Visitors', 'theirs-2026'), openedForm, form)).toThrow('Somebody else');
    // Another try finds its own Wi-Fi, and may change it.
    const ownGroup = groupWith('Visitors', 'ours-2026');
    const next = { ...form, ssid: { ...form.ssid, password: 'better-2026' } };
    expect(withEdits(ownGroup, openedForm, form, [form])).toMatchObject(names);
    // With the earlier try known, the Wi-Fi counts as this form's own, so the better password
    // replaces the one sent before.
    expect(withEdits(ownGroup, openedForm, next, [form]).ssid.password).toBe('better-2026');
  });

  test('a Wi-Fi on a single band can be changed and stays on it', () => {
    const openedForm = homeFormOf(groupOf('smart', [ssid(3, '1')]));
    const form = { ...openedForm, ssid: { ...openedForm.ssid, password: 'another-2026' } };
    // The missing 5 GHz name is no fault here, as the opened Wi-Fi had no second band either. Nor
    // does that band get a name made from the first.
    expect([homeFaultsOf(form, [], openedForm), isNameDerived(openedForm)]).toEqual([{}, false]);
    // Only number 3 is written. Adding 4 would put the Wi-Fi on a band where it wasn't before.
    expect(homeSsidsOf(form, 'smart', true, []).map(({ wlanId }) => wlanId)).toEqual([3]);
    // A new one needs both names.
    expect(Object.keys(homeFaultsOf(form, [], homeFormOf(groupOf('smart', []))))).toEqual(['g5SsidName']);
  });

  test('another Wi-Fi with the number of the second band stays, and leaves no room for a second name', async () => {
    const office = networkOf(sim, 'maplestreet001');
    const wireless = sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless;
    // Number 2 is where the main Wi-Fi's 5 GHz band would go, but here it is a Wi-Fi with a name
    // of its own. It must not be taken for that second band.
    wireless.ssidList.push({ ...wireless.ssidList[0], wlanId: '2', ssidName: 'MapleStaff' });
    const read = async () => (await readWifi(office, true)).map(({ ssidName, password }) => [ssidName, password]);
    const [main, ...otherSsids] = await read();
    const before = homeFormOf(groupOf('master', await readWifi(office, true)));
    const form = { ...before, ssid: { ...before.ssid, password: 'another-2026' } };
    await saveHomeWifi(office, true, 'master', before, form);
    // Only the first SSID has the new password. 'MapleStaff' keeps its name and password, although
    // it has the number of the second band.
    expect(await read()).toEqual([[main?.[0], 'another-2026'], ...otherSsids]);
    // Somebody else switches the main Wi-Fi off. Hiding it from the old form must then be refused,
    // although the form hasn't touched that switch.
    await changeWifis(office, true, ([mainSsid, ...others]) => [{ ...mainSsid, enable: 'false' } as Ssid, ...others]);
    const hidden = { ...form, ssid: { ...form.ssid, ishidden: 'true' as const } };
    await expect(saveHomeWifi(office, true, 'master', form, hidden)).rejects.toThrow('Somebody else has changed');
    // Switches it on again, so that the next save can only fail for want of a free number.
    await changeWifis(office, true, ([mainSsid, ...others]) => [{ ...mainSsid, enable: 'true' } as Ssid, ...others]);
    // Two names need two numbers, and number 2 is taken. The error names the Wi-Fi that is in the
    // way instead of overwriting it.
    const split = { ...form, isDualfrequency: false, g5SsidName: 'Fast' };
    await expect(saveHomeWifi(office, true, 'master', form, split)).rejects.toThrow('“MapleStaff”');
  });

  test('a new router’s open Wi-Fi gets a password with its first own name, unless the user leaves it open', () => {
    // `withName` stands for the first letter the user types into the name field of an open Wi-Fi.
    const named = (ssidName: string) =>
      withName(
        homeFormOf(groupOf('master', [ssid(1, '1,2', { ssidName, encryptionMode: 'open', password: '' })])),
        'L',
      );
    const firstForm = named('@Tolvar-m2B90');
    // The same edit asks for a password in one case and not in the other: 'Linden' is open under a
    // name that was already its own, so that is left as it is.
    expect([firstForm, named('Linden')].map((form) => Object.keys(homeFaultsOf(form, [])))).toEqual([['password'], []]);
    // The user has chosen an open Wi-Fi explicitly. Typing the rest of the name must not ask for a
    // password again.
    const open = { ...firstForm, ssid: { ...firstForm.ssid, encryptionMode: 'open' } };
    expect(homeFaultsOf(withName(open, 'Linden'), [])).toEqual({});
  });

  test('the name on 5 GHz follows the other one until it gets its own', () => {
    const pair = (name: string) =>
      homeFormOf(groupOf('master', [ssid(1, '1', { ssidName: 'Home' }), ssid(2, '2', { ssidName: name })]));
    // 'Home_5G' is what 'Home' gives by itself, so it would follow a new name. 'Fast' was chosen
    // and stays.
    expect([isNameDerived(pair('Home_5G')), isNameDerived(pair('Fast'))]).toEqual([true, false]);
    // The guests' SSID is on both bands, so its name is taken on 5 GHz as well. The fault is put
    // at the 5 GHz name, as 'Home' on the other band is free.
    const otherGroups = [groupOf('guest', [ssid(8, '1,2', { ssidName: 'Fast' })])];
    expect(Object.keys(homeFaultsOf(pair('Fast'), otherGroups))).toEqual(['g5SsidName']);
  });
});
