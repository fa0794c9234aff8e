namespace Duzu;

/// <summary>
/// Arranges the inventory: upright everything stands one above the other; a broad window has the kinds at the left, and the chosen thing large at the right.
/// </summary>
public sealed class InventoryLayout : Component
{
    [Bound] private SceneObject Details = null!;
    [Bound] private Looks Things = null!;

    [Bound] public Label m_collectionText = null!, m_collectionDataText = null!;
    [Bound] public InventoryMainSelection m_mainTabSelection = null!;
    [Bound] public InventorySubTabSelection m_subTabSelection = null!;
    [Bound] public InventoryRaritySelection m_raritySelection = null!;
    [Bound] public TextField m_searchInput = null!;
    [Bound] public EmojiDeckView m_emojiDeckView = null!;
    [Bound] public TrailToggleButton trailComponent = null!;
    [Bound] public LtvBanner LtvOffer = null!;
    [Bound] public EmojiInventoryV2 m_emojiInventoryV2 = null!;

    public bool IsBroad => PopupLayer.IsBroad(Frame.Size);
    public event Action? Changed;

    protected override void OnCreated() => Arrange();
    protected override void OnRectChanged() => Arrange();

    /// <summary>Whether the chosen thing is shown large: what has no such picture leaves the room to the list.</summary>
    public bool HasDetails
    {
        get;
        set
        {
            field = value;
            Arrange();
        }
    } = true;

    private void Arrange()
    {
        Details.SetActive(IsBroad && HasDetails);
        Things.Set("whole", !HasDetails);
        Changed?.Invoke();
    }
}
