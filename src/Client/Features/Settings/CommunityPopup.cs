/*
 * Lists the communities and, under a heading, the games, and decides when the lobby offers this
 * list by itself. CommunityPopup rebuilds its cards from CommunityController each time it's
 * enabled. Each CommunityCard shows one page and passes a click to Visit, which also marks the
 * page as seen. CommunityPopUpLobbyAutoShow holds the conditions for the lobby and notes the time
 * of showing.
 */
namespace Duzu;

/// <summary>Leads to where players meet, and to the makers' other games.</summary>
public sealed class CommunityPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject List = null!;
    [Bound] private CommunityCard Card = null!;
    [Bound] private Label Heading = null!;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "community_popup", "show");
        // The two templates stay, as the copies are made from them. The array is taken first, so
        // that the children aren't walked while they are destroyed.
        foreach (var old in List.Children.Where(child => child != Card.Object && child != Heading.Object).ToArray()) old.Destroy();
        var community = CommunityController.Instance;
        foreach (var page in community.Communities) Views.Copy(Card, List).SetCardData(page);
        if (!community.Games.Any()) return;
        Views.Copy(Heading, List);
        foreach (var game in community.Games) Views.Copy(Card, List).SetCardData(game);
    }
}

public sealed class CommunityCard : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Title = null!, Description = null!;
    [Bound] private SceneObject RedDot = null!;
    private CommunityInfo page_ = new();

    /// <summary>
    /// The page is read at the time of the click, so it's the one last given to SetCardData.
    /// </summary>
    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () =>
    {
        SoundManager.Instance.PlayClickSound();
        CommunityController.Instance.Visit(page_);
        RedDot.SetActive(false);
    };

    public void SetCardData(CommunityInfo page)
    {
        page_ = page;
        Log.Watch(ShowIcon("Art/" + page.picture));
        GetComponent<Looks>()!.Set("special", page.is_special);
        Say(Title, page.title);
        Say(Description, page.description);
        Description.Object.SetActive(page.description.Length > 0);
        RedDot.SetActive(CommunityController.IsNew(page));
    }

    private async Task ShowIcon(string art)
    {
        Icon.Art = Engine.Resources.Exists(art, ".svg") ? art : "Art/globe";
        // Without art of its own the card shows the globe until the picture has come. The card may
        // be gone by then, so it's checked after the wait.
        if (!Engine.Resources.Exists(art, ".svg") && await ProfilePictures.Get(page_.picture, "social_media") is { } icon && this.Exists()) Icon.Image = icon;
    }

    private static void Say(Label label, string text)
    {
        // The server's text may be the name of a token or the words themselves.
        if (TWLanguageManager.Instance.ContainsToken(text)) label.UpdateTokenAndRefresh(text);
        else label.UpdateTextAndRefresh(text);
    }
}

/// <summary>After a victory, now and then, while there is a place where the player hasn't been.</summary>
public sealed class CommunityPopUpLobbyAutoShow : ILobbyAutoShow
{
    private static CommunityController Community => CommunityController.Instance;

    public int GetPopUpId() => POPUPS.COMMUNITY_POPUP;
    public int GetPriority() => 97;
    /// <summary>
    /// Only communities count here, not games. With no current user or no last game the comparisons
    /// come out false, so nothing is shown.
    /// </summary>
    public bool CanShow() => Community.Communities.Any(CommunityController.IsNew) && UserController.GetCurrentUser()?.Level >= Community.Pages.minimumUserLevel
        && Utils.SecondsNow() - DuzuCache.CommunityPopupShownTime >= Community.Pages.cooldownPeriodInSeconds && LastGame.Load()?.Players.Exists(player => player is { IsMe: true, Place: 1 }) == true;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        // The cooldown starts only when the popup was really shown.
        if (shown) DuzuCache.CommunityPopupShownTime = Utils.SecondsNow();
    }
}
