namespace Duzu.Tests;

public sealed class CalledOffRematchTests : SlowTable
{
    [Theory, InlineData(true), InlineData(false)]
    public void Nobody_is_asked_whether_to_call_off_a_rematch_that_has_been_answered(bool accepts)
    {
        wire.Delay = 20;
        var rival = NewPlayer();
        rival.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        var first = Game.InstanceId;
        Pass(() => play.Texts.Contains("Play again"));
        Pass(1);
        Tap("RematchBtn");
        Pass(() => IsShown(POPUPS.REMATCH_SENDER));
        Pass(1);
        // Whoever doesn't mean it goes on waiting.
        var question = LanguageManager.Instance.GetText("REMATCH_CANCEL_CONFIRMATION");
        Tap("StartButton");
        Tap("SecondaryButton");
        Tap("StartButton");
        bool IsAsked() => stage.Scenes.FindComponents<PopUp>(false).Any(message => message.PopupComponent.IsActive && message.BodyTxt.Text == question);
        Assert.True(IsAsked());
        rival.Say(accepts ? new RematchAcceptPacket() : new RematchDeclinePacket());
        Pass(() => !IsShown(POPUPS.REMATCH_SENDER));
        Pass(1);
        Assert.False(IsAsked());
        if (accepts) Pass(() => Match.IsActive() && Game.InstanceId != first);
        else Assert.True(ResultPopups.IsShown);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Nobody_is_asked_for_another_game_who_asks_for_it_too(bool isLost)
    {
        wire.Delay = 100;
        var rival = NewPlayer();
        rival.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        var first = Game.InstanceId;
        Pass(() => play.Texts.Contains("Play again"));
        Pass(1);
        if (isLost) wire.Cut();
        Tap("RematchBtn");
        rival.Say(new RematchRequestPacket(Game.RoomId, 0));
        Pass(1);
        if (isLost) wire.Mend();
        var isAsked = false;
        Pass(() => (isAsked |= IsShown(POPUPS.REMATCH_RECIEVER)) || Match.IsActive() && Game.InstanceId != first);
        Assert.False(isAsked);
    }
}
