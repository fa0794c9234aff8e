/*
 * Records how an update of the running game proceeds, as statistics and as a small state in the
 * disk cache. UpdateStart takes the way the player is asked or his answer to the restart, and
 * UpdateStatus takes progress messages. Both share the cache section TWIAU, where the flexible
 * entry carries state from one call to the next.
 */
using Duzu;
using Engine;

namespace TW;

// What whoever keeps the game up to date tells it while it runs: a store, a launcher.
public sealed partial class TWSDK
{
    private const string UpdateSection = "TWIAU", Flexible = "FLEXIBLE", Immediate = "IMMEDIATE";

    /// <summary>
    /// Every count is 1, leaves the phylum empty and gives the active scene's name as the genus.
    /// </summary>
    private static void CountUpdate(string counter, string kingdom, string classs, string family) =>
        StatsController.CountV2(counter, 1, kingdom, "", classs, family, Stage.Current.Scenes.Active.Name);

    /// <param name="mode">How the player is asked to update, or what he said to the restart that ends it.</param>
    public void UpdateStart(string mode)
    {
        var stored = DiskCacheHandler.getInstance();
        switch (mode)
        {
            case Flexible:
                CountUpdate("popup", "in_app_update", "soft", "show");
                stored.UpdateData(UpdateSection, Flexible, "ustarted");
                break;
            case Immediate:
                CountUpdate("popup", "in_app_update", "hard", "show");
                stored.UpdateData(UpdateSection, Immediate, "started");
                break;
            case "RELOAD": CountUpdate("popup", "in_app_reload", "soft", "show"); break;
            // An answer makes two counts: the popup was hidden, and "yes" or "no" was pressed. It
            // also ends the flexible update, so its cache entry is deleted.
            case "RELOADSTARTED" or "RELOADCANCELLED":
                CountUpdate("popup", "in_app_reload", "soft", "hide");
                CountUpdate("button", mode == "RELOADSTARTED" ? "yes" : "no", "soft", "in_app_reload");
                stored.deleteSectionEntry(UpdateSection, Flexible);
                break;
            default: CountUpdate("debug", "in_app_update", "wrong_mode", ""); break;
        }
    }

    /// <param name="message">How far the update has come.</param>
    public void UpdateStatus(string message)
    {
        var stored = DiskCacheHandler.getInstance();
        switch (message)
        {
            case "UpdateDownloading":
                // The press of the update button is counted only in this state. Deleting the entry
                // keeps later download messages from counting it again.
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
                // Replaces the earlier state with that of the restart; the entry stays until the
                // restart is answered.
                stored.UpdateData(UpdateSection, Flexible, "rstarted");
                break;
            case "UpdateCancelled": CountUpdate("button", "not_now", "soft", "in_app_update"); break;
            case "UpdateInstalling": CountUpdate("debug", "update", "soft", "in_app_reload"); break;
            case "UpdateInstalled": CountUpdate("debug", "completed", "soft", "in_app_reload"); break;
            case "UpdatePending": CountUpdate("debug", "Pending", "soft", "in_app_update_reload"); break;
            // Failures may carry details after a space, so only the first word is compared:
            // "UpdateFailed 7" counts as "soft", other unknown messages as "generic". The whole
            // message is still sent.
            default: CountUpdate("debug", message, message.Split(' ')[0] == "UpdateFailed" ? "soft" : "generic", "in_app_update"); break;
        }
        TWLogger.info("Base", message);
    }
}
