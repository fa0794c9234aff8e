namespace Duzu;

public sealed class MatchFeature : Feature
{
    /// <summary>Creates the <see cref="GameController"/> at the login, since it answers invitations and codes also before the first game.</summary>
    public override void OnLogin(UserGetResponse answer) => _ = GameController.Instance;

    /// <summary>Goes on with a game that was chosen before it was known where it's played.</summary>
    public override void OnLobby(LobbyComponent lobby)
    {
        if (GameController.Instance.Start is { HasNoServer: true } start) start.RetryJoin(false);
    }

    /// <summary>
    /// Counts a receipt that changes the player's coins while a game is being joined: its bet may have been chosen by coins that aren't there any more.
    /// </summary>
    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        var before = UserController.Instance.CoinsBeforeReceipt;
        if (GameController.Instance.IsJoiningRoom() && receipt.Coins is { } coins && coins != before)
            TW.StatsController.CountV2("debug", 1, "player_chips", "mismatch", $"{coins}", $"{before}");
    }

    /// <summary>Shows the player's new purse at the table, beside their seat.</summary>
    public override void OnGranted(DuzuRewards rewards) => Utils.ShowPurseAtTheTable();

    public override void OnPaused(bool paused)
    {
        var game = GameController.NullableInstance?.Game;
        TW.StatsController.CountV2("debug", 1, "sent_to_bg", $"{game?.RuleType ?? default}", $"{game?.BetAmount ?? 0}", $"{paused}");
    }

    public override IEnumerable<object> Rows =>
    [
        new RouterLine("", _ => { })
        {
            Rejected = () =>
            {
                // The way to the lobby closes what is open before.
                GameController.InLobby(() => new ActionShowDisconnectPopup().RunAction());
                GameController.NullableInstance?.RouterForceKick();
            },
        },
    ];
}
