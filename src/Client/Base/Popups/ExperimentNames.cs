namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_AUTO_POPUP_DEBUG = "duzu_popup_auto_debug";
    public const string DUZU_POPUP_FORCE_DESTROY_ON_HIDE = "duzu_popup_force_destroy_on_hide";
}
