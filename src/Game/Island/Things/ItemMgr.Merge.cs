/*
 * Runs a merge on the client from its first effect to its request, and takes it back if that
 * fails. PlayItemMergeStartAnim enters the plan in m_Merges and has to run first, because
 * OnItemMergeFailure ignores a plan that isn't there. NotificationServerItemMergeCheck then
 * reserves tiles, describes each step and sends all of them in one request. Its failure callback
 * holds the same plan and the same list of tiles, so it can free them and put the inputs back.
 */
using Merge;

namespace Vantry.Game;

// A merge is shown at once and asked for; without an answer everything goes back.
public partial class ItemMgr
{
    /// <summary>
    /// How a result ends, as sent in Type. Coordinates go along with c_AtPlace only.
    /// </summary>
    private const uint c_InBubble = 1, c_AtPlace = 2, c_UsedByNextStep = 3, c_AsElf = 4;
    /// <summary>
    /// What becomes of an input, as sent in Type. Coordinates go along with c_InputMoved only.
    /// </summary>
    private const uint c_InputUsed = 1, c_InputInBubble = 2, c_InputMoved = 3;

    // Merges that wait for their answer. One that isn't here any more was taken back, or belongs to a map that was left.
    private readonly HashSet<ItemMergeInfo> m_Merges = [];

    /// <summary>The things fly together, and what is used up is gone.</summary>
    public void PlayItemMergeStartAnim(ItemMergeInfo itemMergeInfo)
    {
        // Membership marks the merge as still open: the reply with the draws and the failure
        // callback both do nothing for a plan that isn't in the set.
        m_Merges.Add(itemMergeInfo);
        var step = itemMergeInfo.MergeProcess[0];
        // Three partners still give the small effect and sound 20001; four or more give the big
        // one and 20002.
        bool isFive = step.Partners.Count > 3;
        foreach (var input in itemMergeInfo.InputsOf(0))
        {
            Gather(input.Item, itemMergeInfo.MetaTile);
        }
        // The delay of 0.12 is just longer than the glide of 0.1 in Gather, so the effect plays
        // once the things have met. The sequence is stored in the plan so that OnItemMergeFailure
        // can end it.
        itemMergeInfo.StarSequence = m_Replays.Delay(0.12f, () =>
        {
            Effects.Play(isFive ? "MergeFiveEff" : "MergeEff", MapMgr.Instance.Root, itemMergeInfo.MetaTile.Center);
            PlayMergeSound(isFive ? 20002 : 20001, step.Merged.Level, 8);
            foreach (var input in itemMergeInfo.InputsOf(0).Where(static input => input.Leaves))
            {
                input.Item.HideEntity();
            }
        });
    }

    /// <summary>Finds places for everything that comes out of it, and asks the server.</summary>
    public void NotificationServerItemMergeCheck(ItemMergeInfo itemMergeInfo)
    {
        List<MetaTile> reserved = [];
        // Has to come before the request is filled, because Describe reads coordinates and bubble
        // flags from the plan.
        TileMgr.Instance.RecursiveFindEmptyTileForItemMerge(itemMergeInfo, 0, reserved);
        var request = new C_MAP_MERGE_ITEM
        {
            Token = UserDataManager.Instance.GetToken(), IsMerge5 = SettingManager.Instance.Five_MergerSetting,
            OperationCode = GameEntry.Operation.Keep(new MergeContext(itemMergeInfo, reserved))
        };
        // The entries keep the order of the steps. Products, extra products and glass pots of a
        // step all go into the one MergeResult list, told apart by their fields.
        for (int i = 0; i < itemMergeInfo.MergeProcess.Count; i++)
        {
            var step = itemMergeInfo.MergeProcess[i];
            request.Process.Add(new C_MAP_MERGE_ITEM_PROCESS
            {
                MergeItems = { itemMergeInfo.InputsOf(i).Select(Describe) },
                MergeResult = { step.Products.Select(Describe), step.ExtraProducts.Select(Describe), step.GlassPots.Select(Describe) }
            });
        }
        GameEntry.WebSocket.SendAsync(request, ProtoCheckType.CallBackType, () =>
            OnItemMergeFailure(itemMergeInfo, reserved));
    }

    /// <summary>Nobody answered: everything goes back to where it was.</summary>
    public void OnItemMergeFailure(ItemMergeInfo itemMergeInfo, List<MetaTile>? subscribeMetaTiles = null, Action? checkProtoAction = null)
    {
        // Removing the plan is also the test, so a second call, or one after ForgetMerges, changes
        // nothing and doesn't run checkProtoAction either.
        if (!m_Merges.Remove(itemMergeInfo))
        {
            return;
        }
        // The list is null if the merge failed while it waited for its draws, since no tiles had
        // been reserved by then.
        subscribeMetaTiles?.ForEach(static place => place.UnsubscribeMetaTile());
        itemMergeInfo.StarSequence?.End();
        foreach (var input in itemMergeInfo.Inputs)
        {
            input.Item.SetIsMerging(false);
            // An input without an entity is shown anew at the centre of the merge, so Pos is set
            // before ShowEntity. One that still has its entity returns to its own tile.
            if (input.Item.Entity == null)
            {
                input.Item.Info.Pos = itemMergeInfo.MetaTile.Center;
                input.Item.ShowEntity(false);
            }
            else
            {
                input.Item.Entity.BackToMetaTile();
            }
        }
        checkProtoAction?.Invoke();
    }

    // Out of its hand, or from its glide, to where the merge is.
    private static void Gather(ItemCtrl item, MetaTile place)
    {
        item.Entity?.ToIdle();
        item.Entity?.Node.MoveTo(place.Center, 0.1f);
    }

    /// <summary>
    /// Once the set is empty, late failures and late draws for the old plans are ignored.
    /// </summary>
    private void ForgetMerges()
    {
        m_Merges.Clear();
        m_Replays.Restart();
    }

    /// <summary>
    /// The bubble is tested first: an input with both IsBubble and IsDestroy is sent as
    /// c_InputInBubble.
    /// </summary>
    private static C_MAP_MERGE_ITEM_PROCESS_ORIGINAL Describe(ItemMergePartnerInfo input)
    {
        var original = new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
        {
            ItemId = input.Item.Info.ItemId, ConfigId = (uint)input.Item.Info.DefId,
            Type = input.IsBubble ? c_InputInBubble : input.IsDestroy ? c_InputUsed : c_InputMoved
        };
        if (original.Type == c_InputMoved)
        {
            (original.NewX, original.NewY) = (input.NewCoordX, input.NewCoordY);
        }
        return original;
    }

    /// <summary>
    /// For items, use by the next step outranks the bubble: a product with both
    /// IsParticipateChainMerge and IsBubble is sent as c_UsedByNextStep. Elves are sent as c_AsElf
    /// whatever their flags, and other kinds as 0.
    /// </summary>
    private static C_MAP_MERGE_PROCESS_RESULT Describe(ItemMergeResultInfo result)
    {
        var described = new C_MAP_MERGE_PROCESS_RESULT
        {
            ConfigId = (uint)result.ConfigId,
            ExtraPreParamId = (result as ItemMergeExtraProductInfo)?.PreParamId ?? "",
            CopyPreParamId = (result as GlassPotInfo)?.PreParamId ?? "",
            Type = result.ConfigIdType switch
            {
                ConfigIdType.ElfId => c_AsElf,
                ConfigIdType.ItemId when result is ItemMergeProductInfo { IsParticipateChainMerge: true } => c_UsedByNextStep,
                ConfigIdType.ItemId => result.IsBubble ? c_InBubble : c_AtPlace,
                _ => 0
            }
        };
        if (described.Type == c_AtPlace)
        {
            (described.X, described.Y) = (result.CoordX, result.CoordY);
        }
        return described;
    }

    // The rows name the first of a row of files; the others are a little higher each.
    private static void PlayMergeSound(int soundId, int step, int files)
    {
        var row = GameEntry.ConfigTable.Tables.DTSound[soundId];
        // Replaces the last character of the name by the step, held between 1 and files. With 8
        // files, step 3 ends the name in 3, step 0 in 1 and step 11 in 8.
        string name = row.AssetName[..^1] + Math.Clamp(step, 1, files).ToString(CultureInfo.InvariantCulture);
        GameEntry.Sound.PlaySound(AssetUtility.GetSoundAssetPath(name), "Sound", new PlaySoundParams { VolumeInSoundGroup = row.Volume });
    }

    /// <summary>
    /// Kept under the request's OperationCode. It holds the same list of tiles as the failure
    /// callback, not a copy.
    /// </summary>
    private sealed record MergeContext(ItemMergeInfo ItemMergeInfo, List<MetaTile> SubscribeMetaTiles);
}
