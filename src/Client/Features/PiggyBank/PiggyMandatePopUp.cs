using System.Globalization;

namespace Duzu;

/// <summary>Says that high bets put more into the piggy bank. It comes a few times at most, when the player chooses such a bet.</summary>
public sealed class PiggyMandatePopUp : PopupBase, IPopupEnable
{
    [Bound] private Picture Pig = null!;
    [Bound] private Label Plate = null!, MadateDesc = null!;

    public void OnPopupEnable()
    {
        Pig.Art = PiggyController.Instance.Art;
        Plate.UpdateTokenAndRefresh(PiggyController.Instance.NameToken);
        if (UserController.GetCurrentUser()?.TkPiggyContriMultipliers is not { } shares) return;
        MadateDesc.UpdateTokenAndRefresh("MANDATE_PIGGY_TK_CONTRIBUTION_DESC", ("NUM", shares.MandatedTkPiggyContri.ToString(CultureInfo.InvariantCulture)));
    }

    private void OnOkayClicked()
    {
        TW.StatsController.CountV2("button", 1, "rake_info", "okay");
        Hide();
    }
}

public sealed class ActionShowMandatePiggyPopUp : PopupAction
{
    public static ActionShowMandatePiggyPopUp Create() => new();

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.MANDATE_PIGGY_POPUP, popup =>
    {
        PopupController.Instance.ShowPopup(popup);
        OnComplete();
    });
}
