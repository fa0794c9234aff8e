using SkiaSharp;

namespace Duzu;

/// <summary>Begins at once the game for which somebody has left the tutorial.</summary>
public sealed class ActionStartGameAfterTutorial : LobbyAction
{
    private const long FriendsBet = 500;
    private const float LobbySettles = .2f;
    private static readonly SKColor red_ = new(255, 0, 0);

    private ExitFromGameType type_;

    /// <summary>Begins the game after the server's goodbye, which would end the next game, too.</summary>
    public static void Queue(ExitFromGameType type) =>
        ActionController.Instance.RunActionOnCondition(new ActionStartGameAfterTutorial { type_ = type },
            () => SceneController.Instance.IsLobbyLoaded() && GameController.Instance.Game == null, LobbySettles);

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        var games = GameController.Instance;
        // The player has begun another one meanwhile.
        if (games.Game != null || games.IsJoiningRoom()) return;
        if (type_ == ExitFromGameType.PLAY_OFFLINE) games.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 2, 0, red_, [NameOf(1), NameOf(2)]);
        else if (type_ == ExitFromGameType.PLAY_WITH_FRIENDS)
        {
            if (CanPlay(FriendsBet)) games.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, FriendsBet, red_);
            else ActionShowOnlineGamePopup.CreatePrivate("", RuleType.NONE).RunAction();
        }
        else if (UserController.GetCurrentUser()?.FirstGameData is { BetAmount: > 0 } first && CanPlay(first.BetAmount))
            games.TryRoomJoin(first.GameRule, GameType.TYPE_1v1, first.BetAmount, red_);
        else ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
    }

    private static string NameOf(int player) =>
        LanguageManager.Instance.GetText("PLAYER_NUMBER_TOKEN", ("NUM", $"{player}"));

    /// <summary>Whether the player can pay a bet; others choose something that they can play.</summary>
    private static bool CanPlay(long bet) =>
        !UserController.Instance.IsInsufficientCurrency(ItemTypes.Coins, bet) && !NetworkController.Instance.IsUserOffline();
}
