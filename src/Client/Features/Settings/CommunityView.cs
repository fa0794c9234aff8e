/*
 * Fills a container with a card for each configured community page. Spawning only adds copies of
 * the template Card, so ClearAllCommunityCards has to come first when the list is built anew, or
 * pages appear twice. Each card takes its page in SetCardData, loads its icon on the side and
 * reports a click to CommunityController.
 */
namespace Duzu;

/// <summary>Pages where players meet.</summary>
public sealed class CommunityView : Component
{
    [Bound] private SceneObject CommunityCardContainer = null!;
    [Bound] private CommunityCard Card = null!;

    public void ClearAllCommunityCards()
    {
        // The template is spared, since SpawnCommunityCards copies it.
        foreach (var old in CommunityCardContainer.Children.Where(child => child != Card.Object).ToArray()) old.Destroy();
    }

    public void SpawnCommunityCards()
    {
        foreach (var page in CommunityController.Instance.CommunityConfigs) Views.Copy(Card, CommunityCardContainer).SetCardData(page);
    }
}

public sealed class CommunityCard : Component
{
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
        // Set before the icon is asked for, because SetCardIcon reads the page from this field.
        communityInfo = page;
        Log.Watch(SetCardIcon("Art/" + page.icon_url));
        GetComponent<Looks>()!.Set("special", page.is_special);
        Say(Title, page.title);
        Say(Description, page.description);
        Description.Object.SetActive(page.description.Length > 0);
        RedDot.SetActive(CommunityController.IsNew(page));
    }

    private async Task SetCardIcon(string art)
    {
        Icon.Art = Engine.Resources.Exists(art, ".svg") ? art : "Art/globe";
        // Pictures are asked for without their ending: "club.png" becomes "club". Until one
        // arrives the globe stays, and a card destroyed meanwhile is left alone.
        if (!Engine.Resources.Exists(art, ".svg") && await ProfilePictures.Get(communityInfo.icon_url.Replace(".png", "", StringComparison.Ordinal), "social_media") is { } icon && this.Exists()) Icon.Image = icon;
    }

    private static void Say(Label label, string text)
    {
        // A text that is a known token is translated, any other is shown as it is.
        if (TWLanguageManager.Instance.ContainsToken(text)) label.UpdateTokenAndRefresh(text);
        else label.UpdateTextAndRefresh(text);
    }
}
