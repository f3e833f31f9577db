/*
 * Builds two separate families for measurements, both from empty procedure tables.
 */
import { family } from "../calls/family";

export const bodyMeasurementsFamily = family("bodyMeasurements", {});

export const measurementPermissionsFamily = family("measurementPermissions", {});
