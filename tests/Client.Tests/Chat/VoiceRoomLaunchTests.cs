/*
 * Writes forceVcrLaunch into the answers from paths with "_v2", where the JSON sits escaped inside
 * a string, and checks that the voice rooms then open unasked.
 */
namespace Duzu.Tests;

public sealed class VoiceRoomLaunchTests : OnlineLobby
{
    protected override string? Deliver(string path, string answer) => path.Contains("_v2", StringComparison.Ordinal)
        ? answer.Replace("{\\\"user\\\":{", "{\\\"forceVcrLaunch\\\":true,\\\"user\\\":{")
        : answer;

    [Fact]
    public void The_server_may_lead_into_the_voice_rooms_at_once() => Await(() => IsShown(POPUPS.VOICE_ROOM_POPUP));
}
