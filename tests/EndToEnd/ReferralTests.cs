/*
 * Plays two newcomers in windows of their own against one back end. Ada goes through the referral
 * tour, from the friends card to a purchase in its store, and her code is read off the ticket. Ben
 * types that code in his window and collects his thanks, so his half depends on hers having come
 * to its end.
 */
using Duzu.Tests;

namespace Duzu.EndToEnd;

/// <summary>Somebody new is led through the programme for those who bring friends; one who comes by their code brings both something.</summary>
public sealed class ReferralTests() : RealGame("referral-")
{
    [WindowFact]
    public void The_tour_ends_in_the_store_and_who_comes_by_a_friends_code_is_thanked()
    {
        // The shipped programme has to be in the folder before the first Start, which only writes
        // files that don't exist yet.
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, "referralProgramme.json"),
            QuietDays.Shipped("referralProgramme"));
        using var ada = Start(1280, 800, "ada");
        ada.Tap("LanguageCard", "English");
        ada.Tap("FTUEOverlay");
        ada.Tap("friends");
        Picture(ada, "card");
        ada.Tap("GoToReferral");
        Picture(ada, "tour-1");
        ada.Tap("GotIt");
        ada.Tap("InviteScreen/InviteButton");
        Picture(ada, "tour-2");
        ada.Tap("TaskTab");
        Picture(ada, "tour-3");
        ada.Tap("NudgeButton");
        ada.Tap("CollectButton");
        Picture(ada, "tour-4");
        ada.Tap("CollectButton");
        ada.Tap("StoreTab");
        Picture(ada, "tour-5", 1500);
        ada.Tap("BuyButton");
        ada.Tap("PrimaryButton");
        Picture(ada, "tour-6", 1500);
        ada.Tap("InviteTab");
        // The ticket shows the code with spaces, which are taken out before Ben types it.
        var code = ada.Read("Ticket/Code").Replace(" ", "");

        using var ben = Start(player: "ben");
        ben.Tap("LanguageCard", "English");
        ben.Tap("FTUEOverlay");
        ben.Tap("friends");
        ben.Tap("SearchByRefCodeBtn");
        ben.Tap("codeInput");
        ben.Type(code);
        ben.Press("Return");

        // Who has brought them hears of it when they have played.
        ben.Tap("ClaimButton");
        ben.Tap("CollectButton");
        Picture(ben, "thanked");
    }
}
