import manage from '@/assets/images/manage.svg'
import others from '@/assets/images/others.svg'
import store from '@/assets/images/store.svg'

const pictures: Record<string, string | undefined> = { 1: manage, 2: manage, 3: store }

/** The picture for a staff member's role. The account record has the role in its field `type`. */
export const rolePicture = (type: string | number = '') => pictures[type] ?? others
