import { settings } from '#/core/settings';

/** The one administrator that every device knows. */
export const DEVICE_ADMIN_USER = settings.deviceAdminUser;

/** The password with which devices leave the factory. */
export const DEVICE_FACTORY_PASSWORD = settings.deviceFactoryPassword;
