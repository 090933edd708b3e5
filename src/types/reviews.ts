type Id = number | string

/** A customer's review of one of the merchant's online shops. */
export interface Review {
  id: Id
  channel_tag: string
  channel_name: string
  user_name?: string
  /** Stars. */
  score: number
  goods_score: number
  delivery_score: number
  /** The date, as the service words it. */
  cdate: string
  /** Phrases between two "#" come from the platform, not from the customer, and look different in the client. */
  content?: string
  photos?: string[]
  /** `direction` 1: a positive tag. */
  tags?: { type: string; label: string; direction: number }[]
  /** "1": answered, "2": not yet. */
  is_reply: string
  reply_content?: string
  /** Unix seconds. */
  reply_time?: number
  /** `appeal_id` above 0: the merchant has appealed against the review. */
  appeal?: { appeal_id?: Id; could_appeal?: number }
}

/** A filter of the review list. */
interface ReviewFilter {
  title: string
  text: { name: string; value: Id }[]
  selected: Id
}

/** The filters by their names in the configuration. */
export type ReviewFilters = Partial<
  Record<'source' | 'comment' | 'reply' | 'type' | 'tag' | 'date', ReviewFilter>
>

/** What is chosen in the filter panel of the review list. */
export interface ReviewListParams {
  filter_channel: Id
  is_empty: Id
  is_reply: Id
  score: Id
  tag: Id
  channel_id?: Id
}

export interface ReviewFilterConf {
  reviews_fields?: ReviewFilters
  /** Suggested replies: first for bad reviews, then for middling and for good ones. */
  suggest_templates?: { templates?: string[] }[]
  /** Prompts for the generator of suggested replies, by the kind of review that they answer (`ScoreBand`). */
  group_review?: Record<string, string[]>
  appeal_reason_type?: { value: string }[]
  /** Names of the tag types by their codes. */
  type?: Record<string, string>
  suggest_tags?: { value: number; upon?: { tags?: string[] }; below?: { tags?: string[] } }[]
}

/** Which reviews a text answers: bad (1-2 stars), middling (3) or good ones (4-5). */
export type ScoreBand = 2 | 3 | 5

export interface ReplyTemplate {
  id: number
  content: string
  type: ScoreBand
}

/** A word that the service looks for in reviews. */
export interface ReviewTag {
  id: number
  tag: string
  type_str: string
  /** "正面": a positive tag. */
  direction_str: string
  /** How often the word was found. */
  number: number
}

export interface AutoReplyShop {
  id: Id
  name?: string
  category_name?: string
  /** 0: the service doesn't answer this shop's reviews by itself. */
  auto_reply: number
}

export interface AutoReplyGroup {
  name: string
  number: number
  list?: AutoReplyShop[]
}
