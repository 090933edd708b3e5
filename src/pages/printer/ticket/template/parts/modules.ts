import type { PrinterConfig } from '@/types/printer'
import type { TemplateModule } from '@/types/ticket'

/** Only some printers print pictures. */
export const canPrint = ({ type }: TemplateModule, config?: PrinterConfig) =>
  !['picture', 'logo'].includes(type) || !!config?.template?.set_picture

/**
 * The template after a drag; `shown` has the shown modules in their new order. The dragged module goes right
 * behind the one above it, and hidden modules keep their places.
 */
export function moveModule(modules: TemplateModule[], shown: TemplateModule[], dragged: TemplateModule) {
  const isMoved = shown.some(
    (module, at) => at > 0 && modules.indexOf(module) < modules.indexOf(shown[at - 1]!),
  )
  if (!isMoved) return modules
  const others = modules.filter((module) => module !== dragged)
  const at = shown.indexOf(dragged)
  others.splice(at ? others.indexOf(shown[at - 1]!) + 1 : others.indexOf(shown[1]!), 0, dragged)
  return others
}

/** The properties that hold a module's picture. They belong to the line with the same name as the module. */
export const pictureOf = ({ type, child }: TemplateModule) => child?.[type]?.properties
