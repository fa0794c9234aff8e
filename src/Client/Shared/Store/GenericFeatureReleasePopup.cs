/*
 * Picks a section of the store with untold news and goods to show, and announces it in a popup in
 * the lobby. StoreNewsLobbyAutoShow works out the section anew at each step, fills the popup
 * through Init, and stores the section's name once it was shown, which lets the next section have
 * its turn.
 */
namespace Duzu;

/// <summary>Tells of a part of the store that the player may not have found yet.</summary>
public sealed class GenericFeatureReleasePopup : PopupBase, IPopupDisable
{
    [Bound] private Label Title = null!, GenericTextPlaceHolder = null!;
    [Bound] private ItemCard[] GenericImagePlaceHolder = null!;
    private IGenericFeatureReleasePopupAction? _ButtonAction;

    public void Init(StoreSection section, IReadOnlyList<StoreFeatureCardData> goods)
    {
        _ButtonAction = section.NewsAction;
        Title.UpdateTokenAndRefresh(section.Token);
        GenericTextPlaceHolder.UpdateTokenAndRefresh(section.News);
        Views.ShowEach(goods, GenericImagePlaceHolder, (thing, card) => card.Init(thing));
    }

    private void ButtonAction()
    {
        // Read before hiding, so the click still has its action whatever closing does to the
        // field. Without an action the button only closes the popup.
        var action = _ButtonAction;
        Hide();
        action?.ButtonAction();
    }

    public void OnPopupDisable() => _ButtonAction?.CloseAction();
}

/// <summary>Tells of one part of the store on a visit, and of each only once.</summary>
public sealed class StoreNewsLobbyAutoShow : ILobbyAutoShow
{
    /// <summary>
    /// Told names are split at spaces, so a section's name mustn't contain one. The cast to a
    /// nullable tuple makes FirstOrDefault give null when nothing is left, which CanShow relies on.
    /// </summary>
    private static (StoreSection Section, StoreFeatureCardData[] Goods)? Next => StoreSections.All
        .Where(section => section.News.Length > 0 && section.HasNews() && !DuzuCache.ToldStoreSections.Split(' ').Contains(section.Name)
            && LobbyEntries.Ask(section.IsThere))
        .Select(section => ((StoreSection, StoreFeatureCardData[])?)(section, StoreController.GetActiveFeatureCards(section)))
        .FirstOrDefault(news => news!.Value.Item2.Length > 0);

    public int GetPopUpId() => POPUPS.GENERIC_FEATURE_RELEASE_POPUP;
    public int GetPriority() => 100;
    public bool CanShow() => Next != null;

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        // The caller gets its answer even if there is no popup or no news to fill it with.
        if (Next is var (section, goods)) popup?.GetComponent<GenericFeatureReleasePopup>()!.Init(section, goods);
        onLoaded(popup);
    });

    public void OnShowComplete(bool shown)
    {
        if (Next is not var (section, _)) return;
        if (section.NewsAction is FragmentOnStoreButtonAction) TW.StatsController.CountV2("popup", 1, "fragments_on_store", "show");
        // The space ends each name: "chests " grows to "chests fragments ". A section that wasn't
        // shown stays untold and can come up again.
        if (shown) DuzuCache.ToldStoreSections += section.Name + " ";
    }
}
