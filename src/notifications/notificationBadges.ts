import type { NotificationKind } from '@/core/api/records/notification'

/** The small sign on the picture of a notification. A reaction shows itself, an app has none. */
export const notificationBadges: Partial<Record<NotificationKind, { icon: string, color: string }>> = {
  follow: { icon: 'ph-hand-waving-bold', color: '#31748f' },
  mention: { icon: 'ph-at-bold', color: '#908caa' },
  reply: { icon: 'ph-arrow-bend-up-left-bold', color: '#9ccfd8' },
  renote: { icon: 'ph-repeat-bold', color: '#229e82' },
  quote: { icon: 'ph-quotes-bold', color: '#c4a7e7' },
  pollVote: { icon: 'ph-microphone-bold', color: '#eb6f92' },
  pollEnded: { icon: 'ph-microphone-bold', color: '#eb6f92' },
  receiveFollowRequest: { icon: 'ph-clock-bold', color: '#31748f' },
  followRequestAccepted: { icon: 'ph-check-bold', color: '#31748f' },
  groupInvited: { icon: 'ph-identification-card-bold', color: '#31748f' },
  invitationAccepted: { icon: 'ph-user-plus-bold', color: '#229e82' },
  invitationReward: { icon: 'ph-gift-bold', color: '#f6a01a' },
}
