/*
 * Builds a list of cards for community pages, followed by a heading and cards for games if there
 * are any. CommunityPopup copies its template card for each entry, and CommunityCard fills itself,
 * opens its page on a click and clears its red dot.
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
        // Removes the copies of the last showing but keeps both templates. ToArray fixes the
        // selection before destroying changes the children.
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
    /// Subscribed once; the handler reads page_ when clicked, so it follows whatever SetCardData
    /// stored last.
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
        Icon.Art = "Art/" + page.picture;
        Say(Title, page.title);
        Say(Description, page.description);
        Description.Object.SetActive(page.description.Length > 0);
        RedDot.SetActive(CommunityController.IsNew(page));
    }

    /// <summary>
    /// A text that is a known language token is shown translated, any other as it stands.
    /// </summary>
    private static void Say(Label label, string text)
    {
        if (TWLanguageManager.Instance.ContainsToken(text)) label.UpdateTokenAndRefresh(text);
        else label.UpdateTextAndRefresh(text);
    }
}
