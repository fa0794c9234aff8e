/*
 * Checks that a player who confirms leaving a table before the game begins ends up in the lobby
 * and pays no bet, even if the game starts just then. The three moments differ in whether a host
 * owns the table and whether the countdown runs, which also decides if the exit survey appears.
 */
namespace Duzu.Tests;

public sealed class EarlyExitTests : SlowTable
{
    [Theory]
    [InlineData("others come", true)]
    [InlineData("the host begins", true)]
    [InlineData("counting down", false)]
    public void A_newcomer_who_has_confirmed_leaving_isnt_drawn_into_the_game(string moment, bool isAskedWhy)
    {
        wire.Delay = 20;
        DuzuCache.StreakInfoShown = true;
        var host = NewPlayer();
        if (moment == "the host begins")
        {
            host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100);
            Pass(() => host.Game != null);
        }
        // Only in the case with a host is there a room to name; otherwise the player joins an open
        // 1v1 table.
        Match.TryRoomJoin(RuleType.CLASSIC, host.Game == null ? GameType.TYPE_1v1 : GameType.TYPE_PRIVATE, 100, ConstantsDuzu.GameColorOrder[0],
            host.Game?.RoomId ?? "");
        Pass(() => Table is { boardComponent.IsInitialized: true } && (isAskedWhy || Game.IsInCountDown()));
        if (isAskedWhy) Pass(1);
        BurgerMenu.KeyBackConfirmed();
        Pass(.5);
        play.Tap("PrimaryButton");
        Pass(.5);
        Assert.Equal(isAskedWhy, IsShown(POPUPS.GAME_EXIT_SURVEY));
        // The host starts the game after the newcomer has confirmed, which is the moment that
        // could still draw them in.
        if (host.Game != null) host.Say(new GameStartActionPacket(false, 0));
        // Long enough for a wrongly started game to show itself, either by the table on screen or
        // by a bet in the ledger.
        Pass(15);
        Assert.True(InLobby);
        Assert.Empty(backend.Database.Query("SELECT reason FROM ledger WHERE pid = $pid AND reason LIKE 'bet %'", row => row.GetString(0),
            ("$pid", Player.Pid)));
    }
}
