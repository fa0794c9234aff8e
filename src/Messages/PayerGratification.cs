namespace Duzu;

/// <summary>What a login says of the trail that whoever pays for something is lent with it, now and then.</summary>
public sealed class PayerGratificationLogin
{
    public PayerGratificationData? payerGratification;
}

public sealed class PayerGratificationData
{
    public bool isEligible;
    /// <summary>The trail that it would be: its art can be fetched ahead.</summary>
    public string trailId = "";
}

/// <summary>What a purchase has brought beside what was paid for, and what of it is in use by now: the kind, and the id.</summary>
public sealed class PayerGratificationResult
{
    public Engine.JSONNode payerGratificationRewards = Engine.JSONNode.None;
    public Dictionary<string, string>? payerGratificationEquipped;
}
