/*
 * Gives the promotion types explicit numbers from 1, so 0 names none.
 */
namespace Duzu;

public enum PromotionType { FB = 1, RateMe = 2, WhatsApp = 3, WhatsAppAsFriend = 4 }
