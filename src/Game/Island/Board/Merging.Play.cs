namespace Vantry.Game;

// What is seen of a merge: its start at once, the rest step by step when the server has confirmed it.
public abstract partial class Merging
{
    private const int c_MergeTipsLevel = 9, c_MergeTipsTimes = 9, c_MergesBeforeTip = 5;

    // Merges that are being shown; they end with the board that they belong to.
    private readonly Scope m_Replays = new("Merges");

    /// <summary>A merge is being shown.</summary>
    public bool IsReplaying => m_Replays.Count > 0;

    /// <summary>What effects stand on.</summary>
    protected abstract Node Root { get; }

    /// <summary>The things fly together, and what is used up is gone.</summary>
    private void PlayItemMergeStartAnim(ItemMergeInfo plan)
    {
        var step = plan.MergeProcess[0];
        bool isFive = step.Partners.Count > 3;
        Gather(plan, 0);
        plan.StarSequence = m_Replays.Delay(0.12f, () =>
        {
            Effects.Play(isFive ? "MergeFiveEff" : "MergeEff", Root, plan.MetaTile.Center);
            PlayMergeSound(isFive ? 20002 : 20001, step.Merged.Level, 8);
            foreach (var input in plan.InputsOf(0).Where(static input => input.Leaves))
            {
                input.Item.HideEntity();
            }
        });
    }

    /// <summary>Plays all steps of a merge that is confirmed.</summary>
    /// <param name="plan">The merge.</param>
    /// <param name="onComplete">Its land is still kept free then.</param>
    protected void ItemMerge(ItemMergeInfo plan, Action onComplete)
    {
        foreach (var input in plan.Inputs.Where(static input => input.Leaves))
        {
            input.Item.Unregister();
        }
        m_Replays.Run(Play(plan, onComplete));
    }

    private IEnumerator<Wait> Play(ItemMergeInfo plan, Action onComplete)
    {
        try
        {
            yield return Wait.For(plan.StarSequence!);
            foreach (var wait in RecursiveItemMerge(plan, 0))
            {
                yield return wait;
            }
            onComplete();
            plan.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
        }
        finally
        {
            // Cut short, it leaves nothing behind that is used up.
            foreach (var input in plan.Inputs.Where(static input => input.Leaves))
            {
                input.Item.Release();
            }
        }
    }

    private IEnumerable<Wait> RecursiveItemMerge(ItemMergeInfo plan, int processIndex)
    {
        if (processIndex == plan.MergeProcess.Count)
        {
            yield break;
        }
        var step = plan.MergeProcess[processIndex];
        ItemMergePartnerInfo[] inputs = [.. plan.InputsOf(processIndex)];
        Array.ForEach(inputs, static input => input.Item.OnMergeReached());
        if (processIndex > 0)
        {
            Gather(plan, processIndex);
            yield return Wait.Seconds(0.12f);
            Effects.Play("ChainMergeEff", Root, plan.MetaTile.Center);
            PlayMergeSound(20003, processIndex, 6);
        }
        foreach (var input in inputs.Where(static input => input.Leaves))
        {
            input.Item.Release();
        }
        yield return Wait.Seconds(0.05f);
        Settle(plan, step, inputs);
        yield return Wait.Seconds(0.2f);
        if (processIndex == 0)
        {
            CountForMergeTips(step);
        }
        foreach (var wait in RecursiveItemMerge(plan, processIndex + 1))
        {
            yield return wait;
        }
    }

    // Out of the player's hand, or from their glide, to where the merge is.
    private static void Gather(ItemMergeInfo plan, int processIndex)
    {
        foreach (var entity in plan.InputsOf(processIndex).Select(static input => input.Item.Entity))
        {
            entity?.ToIdle();
            entity?.Node.MoveTo(plan.MetaTile.Center, 0.1f);
        }
    }

    // What stays makes room first, then everything takes the place that was planned for it.
    private void Settle(ItemMergeInfo plan, ItemMergeProcessInfo step, ItemMergePartnerInfo[] inputs)
    {
        ItemMergePartnerInfo[] kept = [.. inputs.Where(static input => !input.Leaves)];
        foreach (var input in kept)
        {
            input.Item.VacateMetaTile();
        }
        step.Products.ForEach(static product => product.Appear?.Invoke());
        if (step.Products.Find(static product => product.IsParticipateChainMerge) is { } passing)
        {
            ShowPassing(passing, plan.MetaTile.Center);
        }
        foreach (var input in kept)
        {
            input.Item.SetIsMerging(false);
            input.Item.OccupyAndMoveToTargetTile(input.NewCoordX, input.NewCoordY);
        }
        step.ExtraProducts.ForEach(static product => product.Appear?.Invoke());
        step.GlassPots.ForEach(static pot => pot.Appear?.Invoke());
    }

    // It is used up before it ever stands anywhere.
    private void ShowPassing(ItemMergeProductInfo product, Vector3 place)
    {
        var shown = Root.Add(new SpriteNode(Sprites.Get(UIExtension.GetUIEntityAssetName(product.ConfigId)))
        {
            Layer = SortingLayers.Default, LocalPosition = place, LocalScale = new Vector3(0.6f, 0.6f, 1)
        });
        shown.ScaleTo(1, 0.2f).SetEase(Eases.OutBack);
        shown.Scope.Delay(0.3f, shown.Destroy);
    }

    // The rows name the first of a row of files; the others are a little higher each.
    private static void PlayMergeSound(int soundId, int step, int files)
    {
        var row = GameEntry.ConfigTable.Tables.DTSound[soundId];
        string name = row.AssetName[..^1] + Math.Clamp(step, 1, files).ToString(CultureInfo.InvariantCulture);
        GameEntry.Sound.PlaySound(AssetUtility.GetSoundAssetPath(name), "Sound", new PlaySoundParams { VolumeInSoundGroup = row.Volume });
    }

    // Whoever merges three again and again may not know of five.
    private static void CountForMergeTips(ItemMergeProcessInfo step)
    {
        var guide = GuideManager.Instance;
        if (UserDataManager.Instance.GetLevel() > c_MergeTipsLevel || SettingManager.NormalMergeTipsPopTimes > c_MergeTipsTimes)
        {
            return;
        }
        guide.mergeTimes = step.Partners.Count > 3 ? 0 : guide.mergeTimes + 1;
        if (guide.mergeTimes >= c_MergesBeforeTip && guide.mergeTipTimes <= 0)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.MergeTipsForm));
        }
    }
}
