using Merge;

namespace Vantry.Game;

// What the server draws by chance before a merge can be planned to its end: copies of products, and products beyond the usual ones.
public partial class ItemMgr
{
    private const int c_Copies = 1, c_Extras = 2, c_ClientId = 1;

    /// <summary>Sends the merge, after the draws that it needs.</summary>
    public void NotificationServerPreParams(ItemMergeInfo itemMergeInfo)
    {
        C_GET_PRE_PARAM_CONDITION[] conditions = [.. itemMergeInfo.MergeProcess.SelectMany(ConditionsOf)];
        if (conditions.Length == 0)
        {
            NotificationServerItemMergeCheck(itemMergeInfo);
            return;
        }
        GameEntry.WebSocket.SendAsync(new C_GET_PRE_PARAMS
        {
            Token = UserDataManager.Instance.GetToken(), ClientId = c_ClientId, ConditionList = { conditions },
            OperationCode = GameEntry.Operation.Keep(itemMergeInfo)
        }, ProtoCheckType.CallBackType, () => OnItemMergeFailure(itemMergeInfo));
    }

    /// <summary>Adds what was drawn to the steps that it was drawn for.</summary>
    public static void AnalyzeItemMergeExtraProductAndGlassPotJudgmentData(ItemMergeInfo itemMergeInfo, S_GET_PRE_PARAMS reply)
    {
        foreach (var step in itemMergeInfo.MergeProcess)
        {
            var results = reply.PreParams.Where(result => result.ConfigId == step.Merged.ID)
                .ToLookup(static result => result.Type == c_Copies);
            if (results[true].FirstOrDefault() is { } copies)
            {
                step.GlassPots.AddRange(Enumerable.Range(0, copies.Quantity ?? 0)
                    .Select(_ => new GlassPotInfo(step.Merged.CombosObj1, copies.PreParamId)));
            }
            foreach (var (result, reward) in results[false]
                .SelectMany(static result => result.MergeExtraReward, static (result, reward) => (result, reward)))
            {
                // Things stand there one by one; anything else comes as it is.
                int id = (int)reward.ConfigId;
                int count = GameEntry.ConfigTable.Tables.GetConfigIdType(id) == ConfigIdType.ItemId ? (int)reward.Quantity : 1;
                step.ExtraProducts.AddRange(Enumerable.Range(0, count).Select(_ => new ItemMergeExtraProductInfo(id, result.PreParamId)));
            }
        }
    }

    private static IEnumerable<C_GET_PRE_PARAM_CONDITION> ConditionsOf(ItemMergeProcessInfo step)
    {
        uint id = (uint)step.Merged.ID;
        if (step.Merged.CopyChance > 0)
        {
            yield return new C_GET_PRE_PARAM_CONDITION { Type = c_Copies, ConfigId = id, Count = (uint)step.ProductNum };
        }
        for (int i = 0; step.Merged.CheckExtraCombos && i < step.ProductNum; i++)
        {
            yield return new C_GET_PRE_PARAM_CONDITION { Type = c_Extras, ConfigId = id };
        }
    }

    private void OnGET_PRE_PARAMS(S_GET_PRE_PARAMS reply)
    {
        // One that was taken back meanwhile isn't made after all.
        if (reply.ClientId == c_ClientId && GameEntry.Operation.Take<ItemMergeInfo>(reply.OperationCode) is { } plan
            && m_Merges.Contains(plan))
        {
            AnalyzeItemMergeExtraProductAndGlassPotJudgmentData(plan, reply);
            NotificationServerItemMergeCheck(plan);
        }
    }
}
