/**
 * Three empty objects, so none of them declares a procedure.
 */
export const bodyMeasurementsContract = {};
export const measurementPermissionsContract = {};
export const memberMeasurementsContract = {};
