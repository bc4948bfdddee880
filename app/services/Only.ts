/**
 * The type of what a callback returns if it may have no other fields than `Names`. The compiler doesn't find misspelt
 * ones there by itself.
 */
export type Only<Names extends PropertyKey, Row> = Row & { [Name in Exclude<keyof Row, Names>]: never };
