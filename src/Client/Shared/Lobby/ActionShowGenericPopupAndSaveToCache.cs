/*
 * Runs a generic popup, if the caller allows it, and writes an integer to the cache under the
 * caller's key. It doesn't read the cache: whoever calls Create decides beforehand, through
 * canShowpopupVal, whether the player is told.
 */
namespace Duzu;

/// <summary>Tells the player something in the lobby, and remembers a number: mostly that it was told.</summary>
public sealed class ActionShowGenericPopupAndSaveToCache : LobbyAction
{
    private string _keyName = "", title = "", body = "";
    private int _keyValue;
    private bool canShowpopup;
    private Dictionary<string, string>? args;

    public static ActionShowGenericPopupAndSaveToCache Create(string cacheKeyName, int value, string title, string body, bool canShowpopupVal,
        Dictionary<string, string>? argsParam = null) =>
        new() { _keyName = cacheKeyName, _keyValue = value, title = title, body = body, canShowpopup = canShowpopupVal, args = argsParam };

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        if (canShowpopup)
            ActionShowGenericPopup.Create(title, body, primaryButtonText: "PRIVACY_OKAY", showClose: true, secondaryActionOnClose: true, bodyArgs: args,
                secondaryButtonColor: PopupButtonColor.Red, continueButtonColor: PopupButtonColor.Red).RunAction();
        // Saved even when no popup was allowed, so with canShowpopup false the action only writes
        // the number.
        DuzuCacheReaderWriter.Instance.SaveIntToCache(_keyName, _keyValue);
    }
}
