namespace Duzu;

/// <summary>
/// A document that the server sends only while this device has another version of it. A feature's row: its version goes along with the
/// login, the document is kept, and the feature gets it after each login, whether it has just come or was there.
/// </summary>
/// <param name="Name">The name of its file.</param>
/// <param name="Sent">The field that tells the version.</param>
/// <param name="Stored">The key under which the version lies on the device.</param>
public sealed record ServerDocument(string Name, string Sent, string Stored) : ILoginRow
{
    /// <summary>The document's path in the player's record: "achievementConfig.config".</summary>
    public required string Document { get; init; }
    /// <summary>The path of the document's version: "achievementConfig.version".</summary>
    public required string Version { get; init; }
    /// <summary>Gets the document; not called while there is none.</summary>
    public required Action<JSONNode> Take { get; init; }
    /// <summary>Whether the document comes with the extended login.</summary>
    public bool IsExtended { get; init; }
    /// <summary>Whether receipts bring the document, too.</summary>
    public bool IsInReceipts { get; init; }
    /// <summary>Whether each player has a document of their own.</summary>
    public bool IsPerPlayer { get; init; }
    /// <summary>What the server is told while there is no document.</summary>
    public string None { get; init; } = "";
    /// <summary>Whether the version is a number, also where it lies on the device.</summary>
    public bool IsNumbered { get; init; }

    private string Key => IsPerPlayer ? Stored + DuzuCache.Pid : Stored;

    private string Known
    {
        get => IsNumbered ? $"{DuzuCacheReaderWriter.Instance.GetIntFromCache(Key)}" : DuzuCacheReaderWriter.Instance.GetStringFromCache(Key, None);
        set
        {
            if (IsNumbered) DuzuCacheReaderWriter.Instance.SaveIntToCache(Key, ((JSONNode)value).Int);
            else DuzuCacheReaderWriter.Instance.SaveStringToCache(Key, value);
        }
    }

    void ILoginRow.Join(string feature)
    {
        DuzuCache.WhenDocumentIsLost(Name, () => Known = None);
        if (IsInReceipts)
        {
            LoginSteps.ReceiptParams.Add(Ask, name: feature);
            LoginSteps.Receipt.Add(receipt => Read(receipt.Node), name: feature);
        }
        if (IsExtended)
        {
            LoginSteps.ExtendedParams.Add(Ask, name: feature);
            LoginSteps.Extended.Add(answer => Read(answer.Node), name: feature);
        }
        else
        {
            LoginSteps.Params.Add(Ask, name: feature);
            LoginSteps.Login.Add(answer => Read(answer.user.Node), name: feature);
        }
    }

    /// <summary>Adds the version that the device has to a request, unless the server doesn't ask for it.</summary>
    private void Ask(Dictionary<string, string> form)
    {
        if (Sent.Length == 0) return;
        if (IsPerPlayer && Known != None && !ConfigurationController.Instance.IsAtHand(Name, Known)) Known = None;
        form[Sent] = Known;
    }

    private void Read(JSONNode answer)
    {
        var (version, known) = (Find(answer, Version).Text, Known);
        // A document without a version isn't new.
        var document = version.Length > 0 ? Find(answer, Document) : JSONNode.None;
        // Some documents come as text.
        ConfigurationController.Instance.TakeConfiguration(Name, document.Kind == JSONKind.Text ? JSONNode.ParseOrNone(document.Text) : document, version,
            known == None ? "" : known, saved => Known = saved, Take);
    }

    private static JSONNode Find(JSONNode node, string path) => path.Split('.').Aggregate(node, (part, key) => part[key]);
}
