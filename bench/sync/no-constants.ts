/** Stands for the build's own settings, which the measured part does not read. */
export default { expoConfig: null };
