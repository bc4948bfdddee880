import { settings } from '#/core/settings';

/** The administrator's account on every device. */
export const DEVICE_ADMIN_USER = settings.deviceAdminUser;

/** The password with which devices leave the factory. */
export const DEVICE_FACTORY_PASSWORD = settings.deviceFactoryPassword;
