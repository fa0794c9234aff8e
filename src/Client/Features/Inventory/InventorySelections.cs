/*
 * Three selectors for the inventory: by kind, by category and by rarity. Each reports the player's
 * choice to the listener given to Init, and is set from outside without reporting, so that setting
 * it doesn't start the listener again. The two with toggles read their values from the names of
 * the toggle objects; the one for rarities keeps an array in step with the options of its
 * drop-down.
 */
namespace Duzu;

/// <summary>The kinds of things, each with a mark while it has news.</summary>
public sealed class InventoryMainSelection : Component
{
    [Bound] private Toggle[] m_mainTabToggles = null!;

    /// <summary>
    /// The object's name must be exactly that of an enum value; Enum.Parse throws for another.
    /// </summary>
    private static InventoryCardType TypeOf(Toggle tab) => Enum.Parse<InventoryCardType>(tab.Object.Name);

    public int Count => m_mainTabToggles.Length;

    public void Init(Action<InventoryCardType> listener)
    {
        // Only the tab that goes on reports, so that the one going off doesn't cause a second
        // call. Each Init adds handlers: called twice, it would report each choice twice.
        foreach (var tab in m_mainTabToggles) tab.Changed += isOn => { if (isOn) listener(TypeOf(tab)); };
    }

    public void ActivateTab(InventoryCardType type)
    {
        foreach (var tab in m_mainTabToggles) tab.SetSilently(TypeOf(tab) == type);
    }

    public void ShowRedDots()
    {
        foreach (var tab in m_mainTabToggles)
        {
            var dot = tab.Object.GetComponentInChildren<ReddotNotif>(true)!;
            // The number only switches the mark on or off; the text is then set to an exclamation
            // mark in place of a count.
            dot.UpdateNum(InventoryController.Instance.canShowRedDot(TypeOf(tab)) ? 1 : 0);
            dot.Label!.Text = "!";
        }
    }
}

/// <summary>How things are come by. Only what there is can be chosen.</summary>
public sealed class InventorySubTabSelection : Component
{
    [Bound] private Toggle[] m_categoryToggles = null!;

    private static InventoryAssetCategory CategoryOf(Toggle tab) => Enum.Parse<InventoryAssetCategory>(tab.Object.Name);

    public void Init(Action<InventoryAssetCategory> listener)
    {
        foreach (var tab in m_categoryToggles) tab.Changed += isOn => { if (isOn) listener(CategoryOf(tab)); };
    }

    /// <summary>
    /// A category that isn't available is still marked if it's the active one, but can't be tapped.
    /// </summary>
    public void ActivateSubCategory(InventoryAssetCategory activeCategory, IReadOnlyCollection<InventoryAssetCategory> availableCategories)
    {
        foreach (var tab in m_categoryToggles)
        {
            tab.SetSilently(CategoryOf(tab) == activeCategory);
            tab.Interactable = availableCategories.Contains(CategoryOf(tab));
        }
    }
}

/// <summary>Of which rarity things are; first of all: of any.</summary>
public sealed class InventoryRaritySelection : Component
{
    private DropDown DropDown => field ??= GetComponent<DropDown>()!;
    private InventoryItemRarity[] rarities_ = [];

    /// <summary>
    /// Looks into rarities_ when a choice is made and not now, so the index fits the options set
    /// last.
    /// </summary>
    public void Init(Action<InventoryItemRarity> listener) => DropDown.Changed += index => listener(rarities_[index]);

    public void ActivateRarity(InventoryItemRarity rarity, IEnumerable<InventoryItemRarity> interactableRarities)
    {
        // Repeated rarities are dropped and the rest sorted in the order of the enum, behind NONE
        // for any. The options are made from this same array, so that their indexes agree.
        rarities_ = [InventoryItemRarity.NONE, .. interactableRarities.Distinct().Order()];
        DropDown.Options = Array.ConvertAll(rarities_, some => LanguageManager.Instance.GetText(InventoryHelper.GetLocaleTokenForRarity(some)));
        // For a rarity that isn't among them IndexOf gives -1, which becomes 0: any. The listener
        // isn't told of that.
        DropDown.SetSilently(Math.Max(0, Array.IndexOf(rarities_, rarity)));
    }
}
