namespace Duzu.Tests;

public sealed class VoiceDocumentTests() : DocumentedLobby("VoiceRoom")
{
    private static AVController Voice => AVController.Instance;

    [Fact]
    public void Voice_chat_is_had_for_time_for_clips_and_for_cash_as_servers_tell_it()
    {
        Assert.Empty(Documents.Lost<VoiceChatInfo>(Documents.Read("VoiceRoom/login.json")["user"]["voiceChatInfo"]));
        Assert.InRange(Voice.SecondsLeft, 1790, 1800);
        Assert.Equal([(7, -1f), (45, 30f)],
            Voice.GetStorePacks().Select(pack => (AVController.DaysOf(pack), pack.RewardInDaysDiscounted > 0 ? pack.RewardInDaysActual : -1)));

        ActionShowPopup.Create(POPUPS.VOICE_STORE_POPUP).RunAction();
        stage.Advance(1);
        // Whoever has none left buys it where a table is opened; any button waits for the answer.
        Log.Watch(Voice.onPurchaseConfirmed(play.Find<Button>("CloseButton"), Voice.GetCashPack()!, isRematch: false));
        Await(() => Voice.VoiceChatInfo.balance.voice_game == 1);
        Await(() => UserController.Instance.User!.Cash == 125);

        // The receipt knows better.
        UserController.Instance.FetchPlayerReceipt(false);
        Await(() => Voice.SecondsLeft == 0);
        Assert.Equal(1, Voice.VoiceChatInfo.balance.TablesLeft);
        Assert.Empty(Differences);
    }

    /// <summary>Guests need a level, accounts don't. Inside they find that this server has its rooms elsewhere.</summary>
    [Theory, InlineData(2, 4, "closed for the moment"), InlineData(2, 99, "level 99"), InlineData(3, 4, "closed for the moment")]
    public void Voice_rooms_let_in_whom_the_server_wants_there(int variant, int level, string seen)
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.VOICE_ROOM, variant);
        VoiceRoomController.Instance.Take(new() { vcrGuestLevel = level });
        Assert.Equal(variant == 2 && level == 4, VoiceRoomController.Instance.TryOpenVoiceRooms());
        Await(() => play.Texts.Any(text => text.Contains(seen)));
    }
}
