using System.Globalization;
using static Duzu.TokkaraPassReward;

namespace Duzu;

public sealed class LinkedAccountsFeature : Feature
{
    public override IEnumerable<object> Rows => [linkedAccountsEntry_];

    /// <summary>The lobby's entry for linked accounts. It shows the coins that linking an account brings.</summary>
    private static readonly LobbyEntry linkedAccountsEntry_ = new()
    {
        Name = "linked_accounts", Place = LobbyPlace.Event, FeatureSprite = "Art/mascot-wave", TitleText = "LOGIN_ACCOUNT_LINK_BUTTON",
        Colour = "teal", Priority = -1,
        IsThere = () => LoginAccountController.Instance.IsFeatureEnabled(),
        Amount = () => !LoginAccountController.Instance.HasAnyLinkedProviders()
            && LoginAccountController.Instance.GetUnifiedExperimentRewardData() is { type: RewardType.coins, point: > 0 and var coins }
            ? (long)coins
            : -1,
        OnCardClick = () =>
        {
            TW.StatsController.CountV2("button", 1, "auth", "fb", "lobby");
            TW.StatsController.CountV2("button", 1, "lobby_fb_button", "login");
            TW.StatsController.CountV2("lobby", 1, "fblogin");
            LoginAccountController.OpenLinkProgressPopup();
        },
    };

    /// <summary>
    /// Asks the player to sign in at the social provider again, when the server needs that. Each new record of the player is checked, as a remembered
    /// player is in the lobby before the server has answered.
    /// </summary>
    public override void OnLobby(LobbyComponent lobby) => LoginAccountController.Instance.TryShowLinkedFacebookReconnectIfRequired();

    /// <summary>Counts once a day whether the player has seen the entry.</summary>
    public override void OnLobbyLoaded()
    {
        var today = Clock.UtcNow.ToString("yyyyMMdd", CultureInfo.InvariantCulture);
        if (DuzuCache.LobbyButtonStateDate == today) return;
        TW.StatsController.CountV2("button_state", 1, "auth", LoginAccountController.Instance.IsFeatureEnabled() ? "fb_visible" : "fb_notvisible", "lobby");
        DuzuCache.LobbyButtonStateDate = today;
    }
}

public static partial class DuzuCache
{
    public static string LobbyButtonStateDate { get => lobbyButtonStateDate_.Value; set => lobbyButtonStateDate_.Value = value; }
    private static readonly CacheValue<string> lobbyButtonStateDate_ = Text("login_account_lobby_button_state_date");
}
