/*
 * Shows the player's boosters with their counts and remaining time, and the multiplier of a
 * running experience booster. BoosterList owns the cells: it fills them when the booster data
 * changes and has them refresh their time on a steady tick. Cells and BoosterXpComponent ask
 * BoosterController for the time at each tick instead of counting down themselves, so they can't
 * drift from it.
 */
namespace Duzu;

/// <summary>One kind of booster: how many there are, and how long it still works.</summary>
public sealed class BoosterPrimitive : Component
{
    [Bound] private Picture Image = null!;
    [Bound] private Label Name = null!, Count = null!, Time = null!;
    [Bound] private SceneObject Running = null!;

    public BoosterType BoosterType { get; private set; } = BoosterType.None;

    public void Init(BoosterType type)
    {
        BoosterType = type;
        var (boosters, asset) = (BoosterController.Instance, BoosterController.AssetOf(type));
        Image.Art = BoosterController.PictureOf(type);
        Name.UpdateTokenAndRefresh(asset.Name);
        Count.Text = $"{boosters.GetCurrentBalance(type)}/{boosters.GetMaxCount(type)}";
        Refresh();
    }

    public void Refresh()
    {
        // The cast drops the fraction, so with .9 of a second left the booster already shows as
        // stopped.
        var left = (long)BoosterController.Instance.GetCurrentTimeLeft(BoosterType).TotalSeconds;
        Running.SetActive(left > 0);
        GetComponent<Looks>()!.Set("running", left > 0);
        if (left > 0) Time.Text = Utils.FormatTwoTime(left);
    }

    private void OnPreviewClicked()
    {
        SoundManager.Instance.PlayClickSound();
        BoosterController.Instance.TriggerGenericStat("button", BoosterType, "booster_cell", "preview");
        ActionShowBoosterPreviewPopup.Create(BoosterType).RunAction();
    }
}

/// <summary>All kinds that there are for the player.</summary>
public sealed class BoosterList : Component
{
    [Bound] private BoosterPrimitive Cell = null!;
    private readonly List<BoosterPrimitive> cells_ = [];

    protected override void OnEnabled()
    {
        // Changes made while the list was disabled weren't heard, so it is shown afresh right
        // after subscribing.
        BoosterController.Instance.OnBoosterDataUpdated += Show;
        Show();
        Schedule(Tick, 1, 1);
    }

    protected override void OnDisabled()
    {
        BoosterController.Instance.OnBoosterDataUpdated -= Show;
        // Cancelled by name, which must stay that of the method scheduled in OnEnabled.
        Cancel(nameof(Tick));
    }

    private void Tick()
    {
        // Only the time is renewed here; the counts change through Show, which runs Init.
        foreach (var cell in cells_) cell.Refresh();
    }

    private void Show()
    {
        var types = BoosterController.Instance.GetBoostersForUser();
        while (cells_.Count < types.Length) cells_.Add(Views.Copy(Cell, Object));
        // Cells are added but never removed. If three types become two, the third cell is hidden
        // and used again when a third type returns.
        for (var i = 0; i < cells_.Count; i++)
        {
            cells_[i].Object.SetActive(i < types.Length);
            if (i < types.Length) cells_[i].Init(types[i]);
        }
    }
}

/// <summary>Where the player's experience stands: that it grows faster, and for how long.</summary>
public sealed class BoosterXpComponent : Component
{
    [Bound] private SceneObject BoosterXpSliderGO = null!;
    [Bound] private Label LevelText = null!;

    /// <summary>
    /// Starts with no delay, so that an old state isn't left standing until the first interval has
    /// passed.
    /// </summary>
    protected override void OnEnabled() => Schedule(UpdateXp, 0, 1);
    protected override void OnDisabled() => CancelAll();

    private void UpdateXp()
    {
        var left = (long)BoosterController.Instance.GetCurrentTimeLeft(BoosterType.XpBooster).TotalSeconds;
        BoosterXpSliderGO.SetActive(left > 0);
        if (left > 0) LevelText.Text = $"×{BoosterController.Instance.GetRewardValue(BoosterType.XpBooster)} {Utils.FormatOneTime(left)}";
    }
}
