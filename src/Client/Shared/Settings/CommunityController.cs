namespace Duzu;

/// <summary>Pages about the game, as the server names them.</summary>
public sealed class CommunityController : AbstractController<CommunityController>
{
    private CommunityConfiguration config_ = new();

    /// <summary>The pages that this player sees. Special pages, which only some players see, come first.</summary>
    public IEnumerable<CommunityInfo> CommunityConfigs =>
        config_.communities.Where(page => AddressOf(page).Length > 0 && (IsEliteUser() || !page.is_special)).OrderByDescending(page => page.is_special);

    /// <summary>The page where those who sign in at the social network are asked to say that they like the game.</summary>
    private string FbUrl => CommunityConfigs.Select(AddressOf).FirstOrDefault("");
    public bool CanLike => FbUrl.Length > 0 && !DuzuCache.LobbyFBLikePressed && UserController.GetCurrentUser() is { Snid: 1 };

    public void OnFBLikeClicked()
    {
        TW.StatsController.CountV2("button", 1, "lobby_fb_like");
        OpenURLWithOptions.Open(FbUrl);
        DuzuCache.LobbyFBLikePressed = true;
    }

    /// <summary>How many pages the player hasn't visited yet.</summary>
    public int NewOnes => CommunityConfigs.Count(IsNew);

    private static bool IsPage(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme == Uri.UriSchemeHttps;
    private static string AddressOf(CommunityInfo page) => new[] { page.app_url, page.browser_url }.FirstOrDefault(IsPage, "");

    public void Take(JSONNode config) => config_ = Records.Read<CommunityConfiguration>(config);

    public bool IsEliteUser() => UserController.GetCurrentUser()?.TotalPaidAmount >= config_.payerThresholdForEliteInUSD;
    private static int SocialMediaFeatureVariant => ExperimentController.Variant(ExperimentNames.DUZU_SOCIAL_MEDIA);
    private static bool ShouldAutoPopup() => SocialMediaFeatureVariant == 3;
    public bool HasCommunityTab => SocialMediaFeatureVariant > 1 && CommunityConfigs.Any();
    private bool HasUserReachedMinimumLevel() => UserController.GetCurrentUser()?.Level >= config_.minimumUserLevel;
    private bool HasCooldownPeriodPassed() => Utils.SecondsNow() - DuzuCache.CommunityPopupShownTime >= config_.cooldownPeriodInSeconds;
    private bool HasUserRemainingVisitCommunities() => NewOnes > 0;
    private bool CanShowCommunityPopup() => HasCooldownPeriodPassed() && HasUserReachedMinimumLevel() && HasUserRemainingVisitCommunities();

    public static void ShowCommunityTab() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.SETTING_POPUP, popup =>
    {
        popup?.GetComponent<SettingPopup>()?.SetTab(SettingsPopupTabType.COMMUNITYTAB);
        PopupController.Instance.ShowPopup(popup, statOverride: Utils.currentSceneGameInstanceTrackingData());
    });

    /// <summary>Whether the invitation to the pages may show by itself, which it does after a happy moment.</summary>
    public bool CanAutoShow() => DuzuCache.ShowCommunityPopup && ShouldAutoPopup() && CanShowCommunityPopup();

    private static string KeyOf(CommunityInfo page) => $"tw:t:c:{page.name}{DuzuCache.Pid}";

    public static bool IsNew(CommunityInfo page) =>
        DuzuCacheReaderWriter.Instance.GetBoolFromCache(KeyOf(page), true) && !DuzuCache.CommunitiesVisited.Split(' ').Contains(page.name);

    public static void OnClickVisitPage(CommunityInfo page)
    {
        TW.StatsController.CountV2("settings", 1, "community", page.title);
        DuzuCacheReaderWriter.Instance.SaveBoolToCache(KeyOf(page), false);
        PopupController.Instance.GetPopup(POPUPS.SETTING_POPUP, true)?.GetComponent<SettingPopup>()?.PostCommunityVisit();
        OpenURLWithOptions.Open(AddressOf(page));
    }

    /// <summary>Whether there is a page where players tell others how they like the game.</summary>
    public bool HasReviews => IsPage(config_.reviews);

    /// <summary>Asks the player to tell others how they like the game, and opens the page for that.</summary>
    public void ShowTheReview()
    {
        if (!HasReviews) return;
        TW.StatsController.CountV2("chatbot", 1, "InApp_RateUs", "API_call_check", "API_called_successfully", "", "yes");
        ActionShowGenericPopup.Create("REVIEW_TITLE", "REVIEW_TEXT", () => OpenURLWithOptions.Open(config_.reviews), null, "REVIEW_YES", "DECLINE_TOKEN",
            twoButtons: true, showClose: true)
            .RunAction();
    }
}

public sealed class CommunityFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("CommunityConfiguration", "", "tw:t:CommunityConfigVersion")
        {
            Document = "community_config", Version = "community_config_version", Take = config => CommunityController.Instance.Take(config),
        },
        new LobbyEntry
        {
            Name = "fb_like", Place = LobbyPlace.Event, Priority = -1, FeatureSprite = "Art/heart-red", TitleText = "LOBBY_LIKE",
            IsThere = () => CommunityController.Instance.CanLike, OnCardClick = () => CommunityController.Instance.OnFBLikeClicked(),
        },
    ];
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with pages where players meet: from 2 on the settings have a tab with them; with exactly 3 players are led there.</summary>
    public const string DUZU_SOCIAL_MEDIA = "duzu_social_media";
}
