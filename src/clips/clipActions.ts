/*
 * Creates, edits and deletes clips, and tells the lists about it once the server has agreed.
 * Creating and editing share one form and differ in the request they hand to it as `send`.
 */
import type { ClipSettings } from '@/core/api/endpoints/clips'
import type { Clip } from '@/core/api/records/collections'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog, askToDelete, runWithWaitingDialog } from '@/core/popups/dialogs'
import { plain } from '@/core/text/plain'
import { i18n } from '@/locales/i18n'
import { askForm } from '@/ui/form/askForm'
import { makeOnce } from '@/ui/form/makeOnce'
import { tellChange } from '@/ui/lists/changes'

/** Stays open until `send` has taken the settings. */
async function askForSettings(title: string, { name, description, isPublic }: Partial<Clip>, send: (settings: ClipSettings) => Promise<unknown>): Promise<void> {
  await askForm(title, {
    name: { type: 'string', label: i18n.ts.name, default: name },
    description: { type: 'string', required: false, multiline: true, label: i18n.ts.description, default: description },
    isPublic: { type: 'boolean', label: i18n.ts.public, default: isPublic ?? false },
  }, async (result) => {
    // An empty field may come without a value; the request needs a string and a boolean.
    await send({ ...result, name: result.name ?? '', isPublic: result.isPublic ?? false })
    tellChange('clips')
  })
}

/** Gives nothing when somebody thinks better of it. */
export async function createClip(): Promise<Clip | undefined> {
  // Made once for the whole dialog rather than inside the callback, so that repeated tries from
  // the same form share it.
  const make = makeOnce((settings: ClipSettings) => apiRequest('clips/create', settings), () => apiRequest('clips/list'))
  let clip: Clip | undefined
  // The clip leaves the form through this assignment. If nothing is sent, or no try succeeds,
  // `clip` stays `undefined`.
  await askForSettings(i18n.ts.createNewClip, {}, async settings => clip = await runWithWaitingDialog(make(settings)))
  return clip
}

export function editClip(clip: Clip): Promise<void> {
  // The clip itself supplies the defaults, so whatever isn't touched is sent as it was.
  return askForSettings(clip.name, clip, settings => apiRequestWithDialog('clips/update', { clipId: clip.id, ...settings }))
}

/** Tells whether it's gone. */
export async function deleteClip({ id: clipId, name }: Clip): Promise<boolean> {
  // The lists hear of it only if this gives true; otherwise they have nothing to change.
  const isDone = await askToDelete(i18n.t('deleteAreYouSure', { x: plain(name) }), 'clips/delete', { clipId })
  if (isDone)
    tellChange('clips')
  return isDone
}
