import type { ClipSettings } from '@/core/api/endpoints/clips'
import type { Clip } from '@/core/api/records/collections'
import { apiRequestWithDialog, askConfirm } from '@/core/popups/dialogs'
import { plain } from '@/core/text/plain'
import { i18n } from '@/locales/i18n'
import { askForm } from '@/ui/form/askForm'
import { tellChange } from '@/ui/lists/changes'

// Each gives nothing when somebody thinks better of it, or when the server refused, which people have been told by then.

async function askForSettings(title: string, { name, description, isPublic }: Partial<Clip> = {}): Promise<ClipSettings | undefined> {
  const { canceled, result } = await askForm(title, {
    name: { type: 'string', label: i18n.ts.name, default: name },
    description: { type: 'string', required: false, multiline: true, label: i18n.ts.description, default: description },
    isPublic: { type: 'boolean', label: i18n.ts.public, default: isPublic ?? false },
  })
  return canceled ? undefined : { name: result.name ?? '', description: result.description, isPublic: result.isPublic ?? false }
}

export async function createClip(): Promise<Clip | undefined> {
  const settings = await askForSettings(i18n.ts.createNewClip)
  const clip = settings && await apiRequestWithDialog('clips/create', settings).catch(() => undefined)
  if (clip)
    tellChange('clips', { isNew: true })
  return clip
}

/** Gives the clip as it is by then. */
export async function editClip(clip: Clip): Promise<Clip | undefined> {
  const settings = await askForSettings(clip.name, clip)
  const isDone = settings && await apiRequestWithDialog('clips/update', { clipId: clip.id, ...settings }).then(() => true, () => false)
  if (!isDone)
    return undefined
  tellChange('clips')
  return { ...clip, ...settings }
}

/** Tells whether it's gone. */
export async function deleteClip({ id: clipId, name }: Clip): Promise<boolean> {
  const { canceled } = await askConfirm({ type: 'warning', text: i18n.t('deleteAreYouSure', { x: plain(name) }) })
  const isDone = !canceled && await apiRequestWithDialog('clips/delete', { clipId }).then(() => true, () => false)
  if (isDone)
    tellChange('clips')
  return isDone
}
