namespace Duzu;

/// <summary>Opens a player's card.</summary>
public sealed class ActionShowPlayerProfile : PopupAction
{
    private PlayerProfileModel? person_;
    /// <summary>Where the player was met; null for players at the table, and for the player's own card.</summary>
    private string? source_;

    /// <param name="index">The seat of the player at the table; without one, the card is the player's own.</param>
    public static ActionShowPlayerProfile Create(int index = -1) =>
        new() { person_ = SceneController.Instance.isGameScene() ? Match.Current?.ProfileOf(index) : Self };

    /// <summary>Shows the profile of anybody, from anywhere.</summary>
    /// <param name="league">The league in which the player has met them; empty for anywhere else.</param>
    public static ActionShowPlayerProfile Create(string pid, string name, int avatar, string source = PROFILE_VIEW_SOURCES.FRIENDS_POPUP, string league = "") =>
        new()
        {
            source_ = IsSelf(pid) ? null : source,
            person_ = IsSelf(pid) ? Self : new() { pid = pid, name = name, avatar = avatar, metInLeague = league },
        };

    private static bool IsSelf(string pid) => pid == UserController.GetCurrentUser()?.Pid;

    public override void Start()
    {
        if (person_ is not { } person) return;
        if (!IsSelf(person.pid)) TW.StatsController.CountV2("popup", 1, "player_profile", person.pid);
        if (source_ != null) TW.StatsController.CountV2("button", 1, "profile_view", source_, "", person.pid);
        var isAtTable = SceneController.Instance.isGameScene();
        TW.StatsController.CountV2("button", 1, "player_profile_tab", "open", "player_profile",
            !isAtTable ? "" : IsSelf(person.pid) ? "self" : "opponent", isAtTable ? Match.Current?.RoomId ?? "" : "");
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.PLAYER_PROFILE_POPUP, popup =>
        {
            PopupController.Instance.ShowPopup(popup);
            popup?.GetComponent<PlayerProfile>()?.Show(person, source_);
        });
    }

    /// <summary>The player, as this device knows them.</summary>
    internal static PlayerProfileModel Self
    {
        get
        {
            if (UserController.GetCurrentUser() is not { } user) return new();
            var things = new[] { InventoryCardType.DICE, InventoryCardType.PAWN, InventoryCardType.BOARD, InventoryCardType.FRAME, InventoryCardType.TRAIL }
                .ToDictionary(InventoryController.GetTypeString, user.GetCurrentEquippedAsset);
            return new()
            {
                pid = user.Pid, name = user.Name, avatar = user.SnAvatarId, country = user.Country, xp = user.Xp, earnings = user.TotalEarning,
                captures = user.PawnCaptured, played = user.GamesPLayed, won = Math.Max(user.GamesWon, user.ProfileMeta.GamesWon),
                streak = user.ProfileMeta.winStreak, bestStreak = user.ProfileMeta.maxWinStreak,
                gw1 = WinsOf(user.GameWonPerMode, GameType.TYPE_1v1), gw2 = WinsOf(user.GameWonPerMode, GameType.TYPE_2v2),
                gw4 = WinsOf(user.GameWonPerMode, GameType.TYPE_4p),
                things = things, levels = things.ToDictionary(thing => thing.Key, thing => InventoryController.Instance.GetAssetLevel(thing.Key, thing.Value)),
            };
        }
    }

    internal static long WinsOf(Dictionary<GameType, long> wins, GameType type) => wins.GetValueOrDefault(type);
}
