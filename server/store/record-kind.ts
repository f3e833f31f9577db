export type Stored = { readonly id: string };

/** What a phone keeps a copy of; a change of one of these shows in its next pull. */
export type FeedEntity = "businessProfile" | "branch" | "member" | "membershipPeriod" | "accessApproval" | "visit" | "paymentReport";

export type RecordKind<T extends Stored> = {
  readonly name: string;
  /** Records of a gym are seen by calls for that gym only; shared ones (accounts, gyms) by all. */
  readonly shared: boolean;
  readonly indexes: readonly (keyof T & string)[];
  readonly days: readonly (keyof T & string)[];
  readonly feeds: Readonly<Partial<Record<FeedEntity, keyof T & string>>>;
};

type KindOptions<T extends Stored> = {
  /** Fields by which `where` finds records without looking at all of them. */
  indexes?: readonly (keyof T & string)[];
  /** Instants by which `between` finds records without looking at all of them. */
  days?: readonly (keyof T & string)[];
  /** The entities that change with a record of this kind, each with the field that holds its id. */
  feeds?: Partial<Record<FeedEntity, keyof T & string>>;
};

/** Declares a kind of record that belongs to one gym. The name is the one in the file: it stays as it is. */
export function recordKind<T extends Stored>(name: string, { indexes = [], days = [], feeds = {} }: KindOptions<T> = {}): RecordKind<T> {
  return { name, shared: false, indexes, days, feeds };
}

export function sharedRecordKind<T extends Stored>(name: string, { indexes = [] }: Pick<KindOptions<T>, "indexes"> = {}): RecordKind<T> {
  return { name, shared: true, indexes, days: [], feeds: {} };
}
