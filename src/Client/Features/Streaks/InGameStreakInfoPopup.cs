/*
 * Rebuilds the streak rules popup whenever it is enabled, from what InGameStreakController knows
 * of the current table. The controller's data gives the rows of basic and advanced moves, copied
 * from one prefab, and the price of a captured pawn; its decay rules give the rest. Where there
 * are no rules, the lists stay empty.
 */
namespace Duzu;

/// <summary>What fills the streak at this table, and what costs tokens.</summary>
public sealed class InGameStreakInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private InGameStreakInfoPopupItemView itemPrefab = null!;
    [Bound] private SceneObject basicMovesParent = null!, advancedMovesParent = null!;
    [Bound] private Label decayTokenAmountTxt = null!, decayWarningTxt = null!, pawnCapturedTokenAmountTxt = null!;

    private readonly List<InGameStreakInfoPopupItemView> items_ = [];

    public void OnPopupEnable()
    {
        // The rows of an earlier opening are still there, so they go first, or the lists would
        // double.
        foreach (var item in items_) item.Object.Destroy();
        items_.Clear();
        if (InGameStreakController.Instance.GetInfoPopupData() is not { } data) return;
        RebuildItems(basicMovesParent, data.basicMoves);
        RebuildItems(advancedMovesParent, data.advancedMoves);
        // Needs at least one negative move to be defined; PAWN_CAPTURED is the one.
        pawnCapturedTokenAmountTxt.Text = InGameStreakInfoPopupItemView.Signed(data.negativeMoves[0].tokenCount);
        // The data above exists only when CurrentConfig does, so it can't be null here.
        var decay = InGameStreakController.Instance.CurrentConfig!.decay;
        decayWarningTxt.Object.Parent!.SetActive(decay != null);
        if (decay == null) return;
        decayTokenAmountTxt.Text = $"−{decay.zeroSpPenalty}";
        decayWarningTxt.UpdateTokenAndRefresh("IGS_NOPROGRESS_TOKEN", ("NUM", $"{decay.zeroSpTurns}"));
    }

    private void RebuildItems(SceneObject parent, List<InGameStreakInfoPopupItemData> items)
    {
        foreach (var data in items)
        {
            var item = Views.Copy(itemPrefab, parent);
            item.Setup(data);
            items_.Add(item);
        }
    }

    private void OnOkPressed() => Hide();
}

/// <summary>One move, and the tokens that it brings or costs.</summary>
public sealed class InGameStreakInfoPopupItemView : Component
{
    [Bound] private Picture moveImage = null!;
    [Bound] private Label descriptionText = null!, tokenCountText = null!;

    public void Setup(InGameStreakInfoPopupItemData item)
    {
        moveImage.Art = item.image;
        descriptionText.UpdateTokenAndRefresh(item.textLocalizationKey);
        tokenCountText.Text = Signed(item.tokenCount);
    }

    /// <summary>
    /// Zero has no sign: 3 gives "+3", 0 gives "0" and -2 gives "−2".
    /// </summary>
    internal static string Signed(int tokens) => tokens switch { > 0 => $"+{tokens}", 0 => "0", _ => $"−{-tokens}" };
}
