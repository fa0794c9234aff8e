/*
 * Checks what a player hears when the line to the game server opens but nothing ever comes over
 * it. SilentLine takes the place of the real connection through the handler's Dial, which must be
 * set before StartButton dials. Someone who stays is told within two minutes; someone who has left
 * with Escape must hear nothing, whether the line merely stays silent or keeps breaking.
 */
namespace Duzu.Tests;

public sealed class SilentServerTests : OnlineLobby
{
    /// <summary>A line that opens, and on which nobody ever says anything.</summary>
    private sealed class SilentLine : Connection
    {
        public static SilentLine Create(string address) => Create<SilentLine>(address);
        public override bool IsReadyState() => wsReady_;
        public override void SendMessage(string text) { }

        /// <summary>
        /// The opening is queued rather than reported from within the call, so the listener runs
        /// only later.
        /// </summary>
        public override void ConnectWs() => Queue(() =>
        {
            wsReady_ = true;
            openListener_(this);
        });

        public void Break()
        {
            wsReady_ = false;
            Queue(() => closeListener_(this, "broken"));
        }
    }

    [Theory, InlineData(true, false), InlineData(true, true), InlineData(false, false)]
    public void Whoever_no_longer_waits_for_their_own_table_hears_no_more_of_it(bool leaves, bool breaks)
    {
        stage.Scenes.FindComponents<GameConnectionHandler>(false).Single().Dial = SilentLine.Create;
        ActionShowOnlineGamePopup.CreatePrivate("", RuleType.CLASSIC).RunAction();
        Await(() => play.Find("StartButton") != null);
        stage.Advance(1);
        Tap("StartButton");
        if (leaves) play.Press(Key.Escape);
        stage.Advance(1);
        Assert.Equal(!leaves, OnlineGameStartPopupResolver.IsActive());
        var isTold = false;
        // Two minutes of game time at most, in steps of a second; the loop ends early once the
        // message is seen. With breaks set, the lines found are broken again in each round, those
        // dialled anew included.
        for (var end = Clock.Time + 120; Clock.Time < end && !isTold; stage.Advance(1))
        {
            if (breaks) foreach (var line in stage.Scenes.FindComponents<SilentLine>(false).ToArray()) line.Break();
            isTold = play.Texts.Any(text => text.Contains("right now"));
        }
        Assert.Equal((!leaves, !leaves), (isTold, GameController.Instance.IsJoiningRoom()));
    }
}
