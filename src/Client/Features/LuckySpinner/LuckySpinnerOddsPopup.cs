/*
 * Lists the prizes of one wheel as cards, rarest first: Show gets the popup, lets Fill build its
 * cards from the controller's fields, and only then brings it up.
 */
namespace Duzu;

/// <summary>Every prize of a wheel, with its chance as the server draws it.</summary>
public sealed class LuckySpinnerOddsPopup : PopupBase
{
    [Bound] private Button Field = null!;
    [Bound] private SceneObject Fields = null!;
    private readonly List<SceneObject> shown_ = [];

    public static void Show(SpinnerType type)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LUCKY_SPINNER_ODDS_POPUP) is not { } popup) return;
        popup.GetComponent<LuckySpinnerOddsPopup>()!.Fill(LuckySpinnerController.Instance.FieldsOf(type));
        PopupController.Instance.ShowPopup(popup);
    }

    public void Fill(WheelReward[] wheel)
    {
        // Cards from an earlier call go first, or the new ones would be added to them.
        foreach (var old in shown_) old.Destroy();
        shown_.Clear();
        foreach (var field in wheel.OrderBy(field => field.chance))
        {
            // A field without a prize to show gets no card, so the listed chances can add up to
            // less than the whole.
            if (WheelPiece.PrizeOf(field) is not { } reward) continue;
            var card = Views.Copy(Field, Fields);
            shown_.Add(card.Object);
            card.Object.GetComponentInChildren<GenericRewardIconCard>()!.SetReward(reward);
            card.Label!.Text = Utils.GetDecimals(field.chance) + "%";
            card.Clicked += () => RewardPreviewHandler.TryShowPreview(reward);
        }
    }
}
