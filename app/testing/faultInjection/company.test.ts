/*
 * Builds a table of changes to a company, its staff and its relations with others, and hands it to
 * `testEveryCut`. Where a change needs an id or a waiting request, `open` reads it first, and the
 * returned function uses that value on each try. Entries that need nothing beforehand return their
 * function at once.
 */
import {
  endRelation,
  joinRequest,
  providerRequest,
  recognitionRequest,
  sendRequest,
} from '#/features/company/binding/relations';
import { endMembership, renameSelf } from '#/features/company/changeMembership';
import { changeCompany, createCompany } from '#/features/company/create/saveCompany';
import { readMembership } from '#/features/company/membership';
import { changeMember, handOver, readStaff, removeMember, saveNote } from '#/features/company/staff/staff';
import { deleteSelf, deleteTeam } from '#/features/company/teamCalls';
import { testEveryCut } from './everyCut';

/**
 * Finds the colleague by full name, and fails while the form opens if he isn't on the staff.
 */
const tomsId = async () => {
  const tom = (await readStaff()).find(({ fullName }) => fullName === 'Tom Berg');
  if (!tom) throw new Error('Tom has left.');
  return tom.userId;
};

/**
 * Reads the signed-in user's team id, as a string for `endMembership` and `deleteTeam`.
 */
const ownCompany = async () => `${(await readMembership()).teamMember?.teamId}`;

testEveryCut({
  'a company is made': {
    account: 'owner@example.com',
    open: async () => () => createCompany({ teamName: 'Berg & Co', cityCode: 'Germany', companyPhone: '' }),
  },
  'a company gets another name': { open: async () => () => changeCompany({ teamName: 'Brightline' }) },
  'a colleague gets other rights': {
    open: async () => {
      const tom = await tomsId();
      return () => changeMember(tom, { teamRole: 'Manager' });
    },
  },
  'a colleague gets a note': {
    open: async () => {
      const tom = await tomsId();
      // Created outside the returned function, so repeated tries share this one object.
      const seen = { seenNote: '' };
      return () => saveNote(tom, 'Schools', seen);
    },
  },
  'a colleague is taken out of the company': {
    open: async () => {
      // The id is looked up before the removal. Inside the returned function, a second try could
      // fail at the search, because Tom would already be gone.
      const tom = await tomsId();
      return () => removeMember(tom);
    },
  },
  'a company gets another owner': {
    open: async () => {
      const tom = await tomsId();
      return () => handOver(tom);
    },
  },
  'a member changes his name': { open: async () => () => renameSelf('Sascha') },
  'a member leaves the company': {
    account: 'employee@example.com',
    open: async () => {
      // The id is read while the user is still a member, and stays known to later tries.
      const seen = await ownCompany();
      return () => endMembership(seen, deleteSelf);
    },
  },
  'a company is dissolved': {
    open: async () => {
      const seen = await ownCompany();
      // `deleteTeam` needs the id and is therefore wrapped, while `deleteSelf` above is passed as
      // it is.
      return () => endMembership(seen, () => deleteTeam(seen));
    },
  },
  'a user asks to join a company': {
    account: 'owner@example.com',
    open: async () => () => sendRequest(joinRequest, 'manager@example.com'),
  },
  'a company asks for a service provider': { open: async () => () => sendRequest(providerRequest, 'rina@example.com') },
  'a company asks to become a service provider, and takes it back': {
    open: async () => {
      // Sending is preparation here; only the taking back is tried. `waiting` is read after the
      // request has been sent, so it can show that request.
      await sendRequest(recognitionRequest, 'rina@example.com');
      const waiting = await recognitionRequest.read();
      return () => endRelation(recognitionRequest, waiting);
    },
  },
});
