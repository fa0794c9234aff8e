namespace Duzu.Tests;

public sealed class PlayerOnScreenTests : LobbyWorld
{
    /// <summary>The lobby opens with what the device remembers; the server's answer comes a moment later.</summary>
    [Fact]
    public void The_servers_record_replaces_the_remembered_one()
    {
        // Work begun before the first step of a test may be waited for in vain.
        stage.Step(0);
        Assert.Equal(("Marmalade", "700"), (play.Text("PlayerName"), play.Text("CoinsValue")));
        UserController.Instance.ParseUserGetResponse(new() { user = new() { pid = "me", sn_avatar_name = "Quince", chips_free = 900, gems = 4, xp = 60 } });
        play.Advance(2);
        Assert.Equal(("Quince", "900", "4", "3"), (play.Text("PlayerName"), play.Text("CoinsValue"), play.Text("CashValue"), play.Text("LevelText")));
        // What an answer doesn't say hasn't changed, unless it is about somebody else.
        UserController.Instance.ParseUserGetResponse(new() { user = new() { pid = "me", gems = 5 } });
        play.Advance(2);
        Assert.Equal(("Quince", "900", "5", "3"), (play.Text("PlayerName"), play.Text("CoinsValue"), play.Text("CashValue"), play.Text("LevelText")));
        UserController.Instance.ParseUserGetResponse(new() { user = new() { pid = "you" } });
        Assert.Equal((0, 0), (UserController.Instance.User!.Coins, UserController.Instance.User.Xp));
    }

    [Fact]
    public void The_lobbys_purse_shows_what_the_player_has_by_then()
    {
        stage.Step(0);
        var later = ActionUpdateLobbyHud.Create();
        UserController.Instance.User!.Coins = 900;
        later.RunAction();
        play.Advance(2);
        Assert.Equal("900", play.Text("CoinsValue"));
    }

    [Fact]
    public void What_the_player_has_when_the_game_ends_is_there_at_the_next_start()
    {
        stage.Step(0);
        SessionController.Instance.HasPlayer = true;
        UserController.Instance.UpdatePlayerEconomy(900, UserController.Unchanged);
        stage.Quit();
        Restart(flush: false);
        Assert.Equal(900, UserModel.FromJson(DuzuCache.UserModel)?.Coins);
    }

    /// <summary>The bonus's coins stay out of the purse until the popup comes. Nobody has to look for the bonus, not even newcomers.</summary>
    [Fact]
    public void A_daily_bonus_comes_as_soon_as_the_lobby_is_free()
    {
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        user.MaxPopUpPerLobbyVisit = 1;
        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        DailyBonusController.Instance.OnUserGetResponse(new() { bMeta = new() { coins = 200 }, daily_bonus_granted = true }, false);
        play.Advance(3);
        Assert.False(IsShown(POPUPS.DAILY_BONUS_POPUP));
        PopupController.Instance.TryClosingActivePopup();
        play.Advance(3);
        Assert.Equal("You've got 200 coins", play.Text("RewardText"));
    }

    /// <summary>A start that is refused without a word looks broken.</summary>
    [Fact]
    public void Who_had_coins_seized_is_told_and_plays_on()
    {
        stage.Step(0);
        UserController.Instance.User!.JailingData = new() { coinsSeized = 1200 };
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, default);
        play.Advance(2);
        Assert.Contains("1,200", play.Text("InfoText"));
        play.Tap("CloseBtn");
        Assert.True(UserController.Instance.IsGameBlocked());
        play.Advance(10);
        play.Tap("CloseBtn");
        play.Advance(1);
        Assert.False(UserController.Instance.IsGameBlocked() || PopupController.Instance.IsActive(POPUPS.JAILING_POPUP));
    }

    [Fact]
    public void Who_is_blocked_opens_no_private_table()
    {
        stage.Step(0);
        UserController.Instance.User!.JailingData = new() { isBlocked = true };
        GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, 100, default);
        Assert.False(GameController.Instance.IsJoiningRoom());
        play.Advance(2);
        Assert.True(PopupController.Instance.IsActive(POPUPS.JAILING_POPUP));
    }
}
