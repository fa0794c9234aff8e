namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>The experiment with the order of a message's two buttons: above 1, the primary one comes first.</summary>
    public const string CONFIRMATION_SWITCH = "duzu_confirmation_popup_switch";
    public const string DUZU_AUTO_POPUP_DEBUG = "duzu_popup_auto_debug";
    public const string DUZU_POPUP_FORCE_DESTROY_ON_HIDE = "duzu_popup_force_destroy_on_hide";
}
