using System.Globalization;

namespace Duzu;

/// <summary>How the album works, and what is in each kind of pack.</summary>
public sealed class AlbumInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject[] Infos = [];
    [Bound] private Button NextButton = null!, PrevButton = null!;
    [Bound] private SceneObject Packs = null!;
    [Bound] private AlbumGachaPackInfoView Pack = null!;
    private int infoIndex_;

    /// <param name="page">0 tells how it works, 1 what is in the packs.</param>
    public static void Show(int page)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.ALBUM_INFO_POPUP) is not { } popup) return;
        popup.GetComponent<AlbumInfoPopup>()!.infoIndex_ = page;
        PopupController.Instance.ShowPopup(popup);
    }

    public void OnPopupEnable()
    {
        AlbumController.Count("popup", "", "info_screen");
        foreach (var old in Packs.Children.Where(child => child != Pack.Object).ToArray()) old.Destroy();
        foreach (var (id, pack) in AlbumController.Instance.Packs) Views.Copy(Pack, Packs).Set(id, pack);
        ShowInfoAtIndex(infoIndex_);
    }

    private void ShowInfoAtIndex(int index)
    {
        infoIndex_ = index;
        for (var i = 0; i < Infos.Length; i++) Infos[i].SetActive(i == index);
        PrevButton.Object.SetActive(index > 0);
        NextButton.Object.SetActive(index < Infos.Length - 1);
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
    [Bound] private Label PackName = null!, CardCount = null!, Rarity = null!;
    [Bound] private Label[] Odds = [];

    public void Set(string id, GachaPack pack)
    {
        Picture.Art = Art.Pictures.Find("card-pack", id) ?? "";
        PackName.UpdateTokenAndRefresh($"{id}_CARD_PACK");
        CardCount.UpdateTokenAndRefresh("GRANTS_COUNT_CARDS", new Dictionary<string, string> { ["num"] = $"{pack.slotCount}" });
        Rarity.Object.SetActive(pack.guaranteeRarity > 1);
        Rarity.UpdateTokenAndRefresh(pack.newCount > 0 ? "GRANTS_STAR_CARDS_NEW" : "GRANTS_STAR_CARDS", new Dictionary<string, string> { ["num"] = AlbumCard.StarsText(pack.guaranteeRarity), ["new"] = $"{pack.newCount}" });
        for (var i = 0; i < Odds.Length; i++) Odds[i].Text = $"{i + 1}<sprite name=\"star\"> {pack.odds.ElementAtOrDefault(i).ToString("0.#", CultureInfo.InvariantCulture)}%";
    }
}

public static partial class RewardPreviewHandler
{
    /// <summary>What is in it stands among what is said of the album.</summary>
    public static readonly bool AlbumPacks = Add(TokkaraPassReward.RewardType.albumCardPack, _ => AlbumInfoPopup.Show(1));
}
