/*
 * Builds the toaster for a call from a fake profile: pid stays empty, so name, avatar and area
 * come from the profile itself instead of being looked up by id.
 */
using System.Diagnostics.CodeAnalysis;

namespace Duzu;

/// <summary>A call to a room where somebody talks.</summary>
public sealed class VoiceRoomNotifInfo : FriendNotificationInfo
{
    private const float CallStays = 8;

    public readonly string area;

    [SetsRequiredMembers]
    public VoiceRoomNotifInfo(VCRFakeProfileInfo profile)
    {
        (popupName, pid, name, snAvtId, area) = ("fake_invite_toaster", "", profile.name, profile.avatar, profile.area);
        (Token, AcceptToken, DeclineToken, Seconds) = ("VOICE_ROOM_CALL", "VOICE_ROOM_ENTER", "VOICE_NOT_NOW", CallStays);
    }
}
