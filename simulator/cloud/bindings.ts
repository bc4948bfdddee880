import { companyOf } from '../companies';
import { route } from '../routes';

// What an account is bound to beside its phone number: a service provider, and a chat user at the back office.

route('GET', '/bind/provider/permission', ({ world, account }) => ({
  data: { isPermission: /^(Installer|Provider)$/.test(companyOf(world, account)?.teamType ?? '') },
}));

route(
  'POST',
  '/oauth/account/save',
  ({ world, body }) => {
    world.documents.chatUsers = { ...world.documents.chatUsers, [body.phone]: body.userInfo };
    return {};
  },
  { open: true },
);
