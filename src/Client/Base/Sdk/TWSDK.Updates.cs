/*
 * Turns the progress messages of an in-app update into statistics counters, and keeps one flag on
 * disk between messages. Each message picks one case, which differs from the others mainly in the
 * labels it counts, and is logged at the end whatever the case was.
 */
using Duzu;

namespace TW;

// Reports of a store or launcher that updates the game while it runs.
public sealed partial class TWSDK
{
    private const string UpdateSection = "TWIAU", Flexible = "FLEXIBLE";

    private static void CountUpdate(string counter, string kingdom, string classs, string family) =>
        StatsController.CountV2(counter, 1, kingdom, "", classs, family, Stage.Current.Scenes.Active.Name);

    /// <param name="message">How far the update has come.</param>
    public void UpdateStatus(string message)
    {
        var stored = DiskCacheHandler.getInstance();
        switch (message)
        {
            case "UpdateDownloading":
                // Deletes the flag as soon as it has been counted, so repeated download messages
                // add only one button count each time the flag is set.
                if (stored.Value(UpdateSection, Flexible, "") == "ustartedpopuphidden")
                {
                    CountUpdate("button", "update", "soft", "in_app_update");
                    stored.deleteSectionEntry(UpdateSection, Flexible);
                }
                CountUpdate("debug", message, "soft", "in_app_update");
                break;
            case "UpdateDownloaded":
                CountUpdate("debug", "completed", "soft", "in_app_update");
                CountUpdate("debug", "install_start", "soft", "in_app_update");
                stored.UpdateData(UpdateSection, Flexible, "rstarted");
                break;
            case "UpdateCancelled": CountUpdate("button", "not_now", "soft", "in_app_update"); break;
            case "UpdateInstalling": CountUpdate("debug", "update", "soft", "in_app_reload"); break;
            case "UpdateInstalled": CountUpdate("debug", "completed", "soft", "in_app_reload"); break;
            case "UpdatePending": CountUpdate("debug", "Pending", "soft", "in_app_update_reload"); break;
            // Failures can carry details after a space: "UpdateFailed 7" is split to
            // "UpdateFailed" and counts as soft, while an unknown message counts as generic. The
            // counter still gets the whole message.
            default: CountUpdate("debug", message, message.Split(' ')[0] == "UpdateFailed" ? "soft" : "generic", "in_app_update"); break;
        }
        TWLogger.info("Base", message);
    }
}
