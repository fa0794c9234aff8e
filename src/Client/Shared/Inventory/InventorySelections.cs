/*
 * Lets the player choose what the inventory lists, by kind, by category and by rarity.
 * InventoryPopupV2 gives each selection a listener through Init, and a choice by the player
 * travels from the toggle or drop-down to that listener. The popup then refreshes and sets the
 * selections through ActivateTab, ActivateSubCategory and ActivateRarity, which change the
 * controls silently, so no listener is called again. Init must come before the tabs are activated,
 * as it tells each tab what it stands for.
 */
using System.Numerics;

namespace Duzu;

/// <summary>The kinds of things, each with a mark while it has news.</summary>
public sealed class InventoryMainSelection : Component
{
    private const float Around = 16;

    [Bound] private InventoryMainTabToggle[] m_mainTabToggles = null!;

    [Bound] private Grid KindGrid = null!;

    /// <summary>Shares the height of a rail among the kinds.</summary>
    protected override void OnRectChanged()
    {
        // A frame higher than broad is a rail with one column. With 5 kinds and a height of 616,
        // each cell there is (616 - 16) / 5 = 120 high; in a broad frame the 5 stand in one row,
        // each 16 lower than the frame.
        var (isRail, count) = (Frame.Height > Frame.Width, m_mainTabToggles.Length);
        (KindGrid.Columns, KindGrid.Cell) = (isRail ? 1 : count, new(0, (Frame.Height - Around) / (isRail ? count : 1)));
    }

    public void Init(Action<InventoryCardType> listener)
    {
        // The name of the tab's object decides its kind, so it must match a member of
        // InventoryCardType, case included; for other text Enum.Parse throws.
        foreach (var tab in m_mainTabToggles) tab.Init(Enum.Parse<InventoryCardType>(tab.Object.Name), listener);
    }

    public void ActivateTab(InventoryCardType type)
    {
        foreach (var tab in m_mainTabToggles) tab.SetToggle(tab.m_cardType == type);
    }

    public void ShowRedDots()
    {
        foreach (var tab in m_mainTabToggles) tab.SetHighlight(InventoryController.Instance.canShowRedDot(tab.m_cardType));
    }
}

public sealed class InventoryMainTabToggle : Component
{
    private Toggle m_toggle => GetComponent<Toggle>()!;
    private Action<InventoryCardType>? m_activeListener;
    public InventoryCardType m_cardType { get; private set; }

    protected override void OnCreated() => m_toggle.Changed += OnToggleValueChanged;

    public void Init(InventoryCardType cardType, Action<InventoryCardType> listener) => (m_cardType, m_activeListener) = (cardType, listener);

    private void OnToggleValueChanged(bool isOn)
    {
        // A tab also reports being switched off. Only the one switched on speaks, so a change of
        // tabs calls the listener once.
        if (isOn) m_activeListener?.Invoke(m_cardType);
    }

    /// <summary>Switches the tab without calling its listener.</summary>
    public void SetToggle(bool on) => m_toggle.SetSilently(on);

    public void SetHighlight(bool on)
    {
        // Looks among inactive children as well, since the dot may be hidden at that moment.
        var dot = Object.GetComponentInChildren<ReddotNotif>(true)!;
        if (on) dot.ShowDot();
        else dot.UpdateNum(0);
    }
}

/// <summary>The tabs for the ways to get things. Only ways with things in them can be chosen.</summary>
public sealed class InventorySubTabSelection : Component
{
    [Bound] private InventorySubTabToggle[] m_categoryToggles = null!;

    public void Init(Action<InventoryAssetCategory> listener)
    {
        // As with the kinds, the object's name must be a member of InventoryAssetCategory.
        foreach (var tab in m_categoryToggles) tab.Init(Enum.Parse<InventoryAssetCategory>(tab.Object.Name), listener);
    }

    public void ActivateSubCategory(InventoryAssetCategory activeCategory, IReadOnlyCollection<InventoryAssetCategory> availableCategories)
    {
        // InventoryPopupV2 falls back to NONE before this call when the active category has
        // nothing in it.
        foreach (var tab in m_categoryToggles) tab.SetToggle(tab.m_category == activeCategory, availableCategories.Contains(tab.m_category));
    }

    /// <summary>Folds up during a search: whoever looks for a name looks everywhere.</summary>
    public void SetSearchMode(bool on, float duration) => Frame.Scale(new Vector2(1, on ? 0 : 1), duration);
}

public sealed class InventorySubTabToggle : Component
{
    private Toggle m_toggle => GetComponent<Toggle>()!;
    private Action<InventoryAssetCategory>? m_selectedListener;
    public InventoryAssetCategory m_category { get; private set; }

    protected override void OnCreated() => m_toggle.Changed += OnToggleValueChanged;

    public void Init(InventoryAssetCategory category, Action<InventoryAssetCategory> listener) => (m_category, m_selectedListener) = (category, listener);

    private void OnToggleValueChanged(bool isOn)
    {
        if (isOn) m_selectedListener?.Invoke(m_category);
    }

    /// <summary>Switches the tab without calling its listener.</summary>
    public void SetToggle(bool on, bool isAvailable)
    {
        m_toggle.SetSilently(on);
        m_toggle.Interactable = isAvailable;
    }
}

/// <summary>Chooses the rarity of what is listed; at first it is any.</summary>
public sealed class InventoryRaritySelection : Component
{
    private DropDown DropDown => field ??= GetComponent<DropDown>()!;
    private Action<InventoryItemRarity>? m_raritySelectedListener;
    private InventoryItemRarity m_selectedRarity;
    /// <summary>
    /// Runs parallel to the options of the drop-down: the index that it reports is looked up here,
    /// so both must be replaced together.
    /// </summary>
    private InventoryItemRarity[] rarities_ = [];

    protected override void OnCreated() => DropDown.Changed += index => OnRaritySelection(rarities_[index]);

    public void Init(Action<InventoryItemRarity> listener) => m_raritySelectedListener = listener;

    private void OnRaritySelection(InventoryItemRarity rarity)
    {
        // Choosing the same rarity again ends here, so the popup neither counts a change nor
        // empties its search.
        if (rarity == m_selectedRarity) return;
        m_selectedRarity = rarity;
        m_raritySelectedListener?.Invoke(rarity);
    }

    public void ActivateRarity(InventoryItemRarity rarity, IEnumerable<InventoryItemRarity> interactableRarities)
    {
        m_selectedRarity = rarity;
        // NONE stands first, then each rarity once in the order of the enum: EPIC, COMMON, EPIC
        // becomes NONE, COMMON, EPIC, which puts EPIC at index 2.
        rarities_ = [InventoryItemRarity.NONE, .. interactableRarities.Distinct().Order()];
        DropDown.Options = Array.ConvertAll(rarities_, some => LanguageManager.Instance.GetText(InventoryHelper.GetLocaleTokenForRarity(some)));
        // For a rarity that isn't listed IndexOf gives -1, which is raised to 0, the entry for any
        // rarity.
        DropDown.SetSilently(Math.Max(0, Array.IndexOf(rarities_, rarity)));
    }
}
