/*
 * Keeps the community pages the server names, tells which are new to the player and opens them.
 * CommunityFeature hands the "community" node of the extended login to Take; before that, Pages
 * holds its defaults. What has been visited is kept in DuzuCache, which Visit extends and IsNew
 * reads.
 */
namespace Duzu;

/// <summary>Pages about the game, as the server names them.</summary>
public sealed class CommunityController : AbstractController<CommunityController>
{
    public CommunityPages Pages { get; private set; } = new();

    public IEnumerable<CommunityInfo> Communities => Reachable(Pages.communities);
    public IEnumerable<CommunityInfo> Games => Reachable(Pages.games);

    /// <summary>How many the player hasn't been to yet.</summary>
    public int NewOnes => Communities.Concat(Games).Count(IsNew);

    private static IEnumerable<CommunityInfo> Reachable(List<CommunityInfo> pages) => pages.Where(page => IsPage(page.browser_url));
    /// <summary>
    /// Relative addresses and those with another scheme, such as http, are left out.
    /// </summary>
    private static bool IsPage(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme == Uri.UriSchemeHttps;

    public void Take(JSONNode pages)
    {
        // An answer without such an object leaves the earlier pages in place.
        if (pages.IsObject) Pages = Records.Read<CommunityPages>(pages);
    }

    /// <summary>
    /// The visited names stand in one text, parted by spaces, and are compared whole: "club" isn't
    /// found in "clubs".
    /// </summary>
    public static bool IsNew(CommunityInfo page) => !DuzuCache.CommunitiesVisited.Split(' ').Contains(page.name);

    public void Visit(CommunityInfo page)
    {
        TW.StatsController.CountV2("settings", 1, "community", page.name);
        // Added only while new, so a name isn't stored again at each visit.
        if (IsNew(page)) DuzuCache.CommunitiesVisited += " " + page.name;
        OpenURLWithOptions.Open(page.browser_url);
    }

    /// <summary>Whoever likes the game may tell others, where there is a place for it.</summary>
    public void AskForReview()
    {
        if (!IsPage(Pages.reviews)) return;
        ActionShowGenericPopup.Create("REVIEW_TITLE", "REVIEW_TEXT", () => OpenURLWithOptions.Open(Pages.reviews), null, "REVIEW_YES", "DECLINE_TOKEN", twoButtons: true, showClose: true).RunAction();
    }
}

public sealed class CommunityFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => CommunityController.Instance.Take(answer.dataNode["community"]);
}
