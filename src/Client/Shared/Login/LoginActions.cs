namespace Duzu;

/// <summary>Says under the loading bar what the login is doing.</summary>
public sealed class ActionSetSpinnerText : LoadingAction
{
    private string token_ = "";
    public static ActionSetSpinnerText Create(string token) => new() { token_ = token };
    protected override void Show(LoadingComponentHolder holder) => holder.GetLoginButtonHolderComponent().SetSpinnerText(token_);
}
