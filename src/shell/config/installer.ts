/** Set in the Windows build that is installed and updated through the second installer channel. */
export const IS_USING_ADVANCED_INSTALLER = process.env.VORN_INSTALLER === 'advanced';
