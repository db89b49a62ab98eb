/** Ten digits, with or without a country code set off by one hyphen or blank. */
export const PHONE = /^(\+\d{1,3}[- ]?)?\d{10}$/;
