/*
 * Explains the album page by page and lists the kinds of packs with their contents. Init has to
 * run first: it builds one AlbumGachaPackInfoView for each pack the controller knows, then opens
 * the wanted page. After that the two buttons go through Turn, which moves infoIndex_ and shows
 * the page at the new index.
 */
namespace Duzu;

/// <summary>How the album works, and what is in each kind of pack.</summary>
public sealed class AlbumInfoPopup : PopupBase
{
    [Bound] private SceneObject[] infos = [];
    [Bound] private Button nextButton = null!, prevButton = null!;
    [Bound] private SceneObject Packs = null!, AboutOdds = null!;
    [Bound] private AlbumGachaPackInfoView Pack = null!;
    private int infoIndex_;

    public void Init(int pageIndex)
    {
        // Copies from an earlier call go, but Pack stays, since the new ones are copied from it.
        // ToArray takes a snapshot, so that destroying children doesn't disturb the walk over
        // them.
        foreach (var old in Packs.Children.Where(child => child != Pack.Object).ToArray()) old.Destroy();
        var packs = AlbumController.Instance.GetRewardsInfoData();
        foreach (var (id, pack) in packs) Views.Copy(Pack, Packs).Set(id, pack);
        AboutOdds.SetActive(packs.Any(pack => pack.Value.odds.Length > 0));
        ShowInfoAtIndex(pageIndex);
    }

    private void ShowInfoAtIndex(int index)
    {
        infoIndex_ = index;
        for (var i = 0; i < infos.Length; i++) infos[i].SetActive(i == index);
        SetButtonState(index);
    }

    private void SetButtonState(int index)
    {
        // Hiding the buttons at both ends keeps infoIndex_ in range, because Turn adds its step
        // unchecked. With three pages, index 0 hides prevButton and index 2 hides nextButton.
        prevButton.Object.SetActive(index > 0);
        nextButton.Object.SetActive(index < infos.Length - 1);
    }

    private void OnNextPressed() => Turn("front", 1);
    private void OnPrevPressed() => Turn("back", -1);

    private void Turn(string how, int by)
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", how, "info_screen");
        ShowInfoAtIndex(infoIndex_ + by);
    }
}

/// <summary>What is in one kind of pack, with its odds.</summary>
public sealed class AlbumGachaPackInfoView : Component
{
    [Bound] private Picture Picture = null!;
    [Bound] private Label PackName = null!, cardCount = null!, rarity = null!;
    [Bound] private Label[] Odds = [];
    [Bound] private SceneObject OddsRow = null!;

    public void Set(string id, GachaPack pack)
    {
        Picture.Art = Art.Pictures.Find("card-pack", id) ?? "";
        PackName.UpdateTokenAndRefresh(RewardRendererHelper.CardPackToken(id));
        cardCount.UpdateTokenAndRefresh("GRANTS_COUNT_CARDS", ("num", $"{pack.slotCount}"));
        // A guarantee of one star promises nothing, as no sticker has fewer, so the label appears
        // from two stars up.
        rarity.Object.SetActive(pack.guaranteeRarity > 1);
        rarity.UpdateTokenAndRefresh(pack.newCount > 0 ? "GRANTS_STAR_CARDS_NEW" : "GRANTS_STAR_CARDS",
            ("num", StickerCard.StarsText(pack.guaranteeRarity)), ("new", $"{pack.newCount}"));
        // Not every server tells the odds.
        OddsRow.SetActive(pack.odds.Length > 0);
        // The loop runs over the labels, not the odds: label i stands for i + 1 stars, a missing
        // entry reads as 0, and entries beyond the last label aren't shown.
        for (var i = 0; i < Odds.Length; i++)
            Odds[i].Text = $"{i + 1}<sprite name=\"star\"> {Utils.GetDecimals(pack.odds.ElementAtOrDefault(i), 1)}%";
    }
}
