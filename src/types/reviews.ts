type Id = number | string

/** What a customer wrote of one of the merchant's online shops. */
export interface Review {
  id: Id
  channel_tag: string
  channel_name: string
  user_name?: string
  /** Stars. */
  score: number
  goods_score: number
  delivery_score: number
  /** As the service words it. */
  cdate: string
  /** Phrases between two "#" are the platform's. */
  content?: string
  photos?: string[]
  /** `direction` 1: a good word. */
  tags?: { type: string; label: string; direction: number }[]
  /** "1": answered, "2": not yet. */
  is_reply: string
  reply_content?: string
  /** Unix seconds. */
  reply_time?: number
  /** `appeal_id` above 0: it has been contested. */
  appeal?: { appeal_id?: Id; could_appeal?: number }
}

/** A filter of the review list. */
interface ReviewFilter {
  title: string
  text: { name: string; value: Id }[]
  selected: Id
}

/** Filters, by what they are called in the configuration. */
export type ReviewFilters = Partial<
  Record<'source' | 'comment' | 'reply' | 'type' | 'tag' | 'date', ReviewFilter>
>

/** What the panel of the review list has chosen. */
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
  /** For bad, middling and good reviews. */
  suggest_templates?: { templates?: string[] }[]
  /** By score band: what the reply generator is asked for. */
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

/** What the service looks for in reviews. */
export interface ReviewTag {
  id: number
  tag: string
  type_str: string
  /** "正面" for good words. */
  direction_str: string
  /** How often it was found. */
  number: number
}

export interface AutoReplyShop {
  id: Id
  name?: string
  category_name?: string
  /** 0: off. */
  auto_reply: number
}

export interface AutoReplyGroup {
  name: string
  number: number
  list?: AutoReplyShop[]
}
