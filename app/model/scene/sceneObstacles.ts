/** Why the cloud can't set a network up. */
export const sceneObstacles = {
  offline: 36002,
  noGateway: 37006,
  unknownDevice: 37010,
  oldFirmware: 37011,
  noScene: 37015,
};
