/*
 * Lists the community pages as cards, each with its texts, a picture and a red dot while the page
 * is unvisited. The view copies one template card per page, and the card then fills itself and
 * asks for its picture. A finished download doesn't reach the card directly: it goes through the
 * settings popup with the page, and SetCardIcon of the view passes it to the cards with that
 * picture's address.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>Pages where players meet.</summary>
public sealed class CommunityView : Component
{
    [Bound] private SceneObject CommunityCardContainer = null!;
    [Bound] private CommunityCard Card = null!;
    [Bound] private Label UserIDText = null!;
    private readonly List<CommunityCard> CommunityCards = [];

    public void ClearAllCommunityCards()
    {
        foreach (var card in CommunityCards) card.Object.Destroy();
        CommunityCards.Clear();
    }

    /// <summary>
    /// Adds to the cards that are already there, so a rebuild needs ClearAllCommunityCards first,
    /// or pages appear twice.
    /// </summary>
    public void SpawnCommunityCards()
    {
        foreach (var page in CommunityController.Instance.CommunityConfigs)
        {
            CommunityCards.Add(Views.Copy(Card, CommunityCardContainer));
            CommunityCards[^1].SetCardData(page);
        }
        PreferenceView.ShowPlayerId(UserIDText);
    }

    /// <summary>Shows a page's picture once its download has ended, well or not.</summary>
    internal void SetCardIcon(CommunityInfo page)
    {
        // Compares addresses, not pages: cards that share a picture are all refreshed, and after a
        // clear nothing happens.
        foreach (var card in CommunityCards.Where(card => card.IconUrl == page.icon_url)) card.SetCardIcon();
    }
}

public sealed class CommunityCard : Component
{
    private const string CommunityIconPath = "social_media/", Ending = ".png";

    [Bound] private Picture Icon = null!;
    [Bound] private Label Title = null!, Description = null!;
    [Bound] private SceneObject RedDot = null!;
    private CommunityInfo communityInfo = new();

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () =>
    {
        SoundManager.Instance.PlayClickSound();
        CommunityController.OnClickVisitPage(communityInfo);
        RedDot.SetActive(false);
    };

    public void SetCardData(CommunityInfo page)
    {
        // Must be set before FetchCardIcon, which derives the picture's name and file from it.
        communityInfo = page;
        FetchCardIcon();
        GetComponent<Looks>()!.Set("special", page.is_special);
        Say(Title, page.title);
        Say(Description, page.description);
        Description.Object.SetActive(page.description.Length > 0);
        RedDot.SetActive(CommunityController.IsNew(page));
    }

    internal string IconUrl => communityInfo.icon_url;
    /// <summary>
    /// The name without its ending, so that the ending is added just once: "meet.png" and "meet"
    /// both lead to meet.png.
    /// </summary>
    private string IconName =>
        communityInfo.icon_url.EndsWith(Ending, StringComparison.Ordinal) ? communityInfo.icon_url[..^Ending.Length] : communityInfo.icon_url;
    private string IconFile => DownloadManager.GeneratePath(CommunityIconPath + IconName + Ending);

    /// <summary>Fetches the card's picture. Some pictures come with the game. Others are downloaded each time, as there may be a new one.</summary>
    private void FetchCardIcon()
    {
        var isOurs = Engine.Resources.Exists("Art/" + communityInfo.icon_url, ".svg");
        Icon.Art = isOurs ? "Art/" + communityInfo.icon_url : "Art/globe";
        // It comes from outside: only a plain name becomes part of a path.
        if (isOurs || !ProfilePicDownloadController.IsPlain(IconName)) return;
        // A picture from an earlier download shows at once, while the new one is on its way.
        if (File.Exists(IconFile)) SetCardIcon();
        // The page is kept in a local, so the answer names the page that was asked for even if the
        // card has been given another since.
        var (request, page) = (DownloadManager.CreateDownloadRequest(), communityInfo);
        (request.Url, request.FileDestination, request.Retries) =
            ($"{ConfigurationController.Instance.BaseConfiguration.CloudfrontBaseAddress}/assets/base/resources-hd/{CommunityIconPath}{IconName}{Ending}",
                IconFile, 1);
        request.OnSuccess = request.OnFailure =
            _ => PopupController.Instance.GetPopup(POPUPS.SETTING_POPUP, true)?.GetComponent<SettingPopup>()?.PostDownloadCardIcon(page);
        DownloadManager.Instance.Enqueue(request);
    }

    internal void SetCardIcon()
    {
        // A file that is missing or can't be decoded leaves the present art in place and is
        // counted.
        if (File.Exists(IconFile) && SKImage.FromEncodedData(IconFile) is { } picture) Icon.Image = picture;
        else
            TW.StatsController.CountV2("debug", 1, "community_card_icon", communityInfo.icon_url,
                communityInfo.icon_url == IconName ? Ending : "", "file_not_found");
    }

    private static void Say(Label label, string text)
    {
        // The server's text may be a token to translate or plain words, which are shown as they
        // are.
        if (TWLanguageManager.Instance.ContainsToken(text)) label.UpdateTokenAndRefresh(text);
        else label.UpdateTextAndRefresh(text);
    }
}
