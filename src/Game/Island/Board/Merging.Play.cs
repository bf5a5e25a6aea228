namespace Vantry.Game;

// The animation of merges: the first step plays at once, the others after the server has confirmed the merge.
public abstract partial class Merging
{
    private const int c_MaxTipLevel = 9;
    private const int c_MaxTipCount = 9;
    private const int c_MergesBeforeTip = 5;

    // The animations of merges. They end when the board is left.
    private readonly Scope m_Replays = new("Merges");

    /// <summary>Whether the animation of a merge is playing.</summary>
    public bool IsReplaying => m_Replays.Count > 0;

    /// <summary>The parent node of the effects.</summary>
    protected abstract Node Root { get; }

    /// <summary>Lets the items fly together, and hides those that are used up.</summary>
    private void PlayItemMergeStartAnim(ItemMergeInfo plan)
    {
        var step = plan.MergeProcess[0];
        bool isFive = step.Partners.Count > 3;
        FlyTogether(plan, 0);
        plan.StarSequence = m_Replays.Delay(
            0.12f,
            () =>
            {
                Effects.Play(isFive ? "MergeFiveEff" : "MergeEff", Root, plan.MetaTile.Center);
                PlayMergeSound(isFive ? SoundId.MergeFive1 : SoundId.MergeThree1, step.Merged.Level, 8);
                foreach (var input in plan.InputsOf(0).Where(static input => input.LeavesBoard))
                {
                    input.Item.HideEntity();
                }
            }
        );
    }

    /// <summary>Plays all steps of a merge that is confirmed.</summary>
    /// <param name="plan">The plan of the merge.</param>
    /// <param name="onComplete">Called before the places that were kept free are given back.</param>
    protected void ItemMerge(ItemMergeInfo plan, Action onComplete)
    {
        foreach (var input in plan.Inputs.Where(static input => input.LeavesBoard))
        {
            input.Item.Unregister();
        }

        m_Replays.Run(PlaySteps(plan, onComplete));
    }

    private IEnumerator<Wait> PlaySteps(ItemMergeInfo plan, Action onComplete)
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
            // If the animation is interrupted, items that are used up must still leave the board.
            foreach (var input in plan.Inputs.Where(static input => input.LeavesBoard))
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
            FlyTogether(plan, processIndex);
            yield return Wait.Seconds(0.12f);
            Effects.Play("ChainMergeEff", Root, plan.MetaTile.Center);
            PlayMergeSound(SoundId.MergeChain1, processIndex, 6);
        }

        foreach (var input in inputs.Where(static input => input.LeavesBoard))
        {
            input.Item.Release();
        }

        yield return Wait.Seconds(0.05f);
        PlaceResults(plan, step, inputs);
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

    // Ends what the items are doing, and moves them to the place of the merge.
    private static void FlyTogether(ItemMergeInfo plan, int processIndex)
    {
        foreach (var entity in plan.InputsOf(processIndex).Select(static input => input.Item.Entity))
        {
            entity?.FlyTo(plan.MetaTile.Center);
        }
    }

    // Items that are left over leave their places first. Then products and items take the planned ones.
    private void PlaceResults(ItemMergeInfo plan, ItemMergeProcessInfo step, ItemMergePartnerInfo[] inputs)
    {
        ItemMergePartnerInfo[] kept = [.. inputs.Where(static input => !input.LeavesBoard)];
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

    // Shows a product that the next step uses up, and that therefore gets no place.
    private void ShowPassing(ItemMergeProductInfo product, Vector3 place)
    {
        var shown = Root.Add(
            new SpriteNode(Sprites.Get(UIExtension.GetUIEntityAssetName(product.ConfigId)))
            {
                Layer = SortingLayers.Default,
                LocalPosition = place,
                LocalScale = new Vector3(0.6f, 0.6f, 1),
            }
        );

        shown.ScaleTo(1, 0.2f).SetEase(Eases.OutBack);
        shown.Scope.Delay(0.3f, shown.Destroy);
    }

    // The row names the first of several sound files, which end with numbers. Later steps sound higher.
    private static void PlayMergeSound(int soundId, int step, int files)
    {
        var row = GameEntry.ConfigTable.Tables.DTSound[soundId];
        string name = row.AssetName[..^1] + Math.Clamp(step, 1, files).ToString(CultureInfo.InvariantCulture);
        GameEntry.Sound.PlaySound(AssetUtility.GetSoundAssetPath(name), "Sound", new PlaySoundParams { VolumeInSoundGroup = row.Volume });
    }

    // Players who often merge three items may not know that five give more, so they are told.
    private static void CountForMergeTips(ItemMergeProcessInfo step)
    {
        var guide = MapGuides.Instance;
        if (UserDataManager.Instance.GetLevel() > c_MaxTipLevel || SettingManager.NormalMergeTipsPopTimes > c_MaxTipCount)
        {
            return;
        }

        guide.mergeTimes = step.Partners.Count > 3 ? 0 : guide.mergeTimes + 1;
        if (guide.mergeTimes >= c_MergesBeforeTip && guide.mergeTipTimes <= 0)
        {
            // Checked again before the tip opens. Otherwise it would open once for each merge that the player has made while it was
            // waiting.
            GameEntry.UIPopupMgr.AddPopup(
                new UIPopupParams(UIFormId.MergeTipsForm, mapId: MapMgr.Instance.MapId)
                {
                    IsStillNeeded = () => guide is { mergeTimes: >= c_MergesBeforeTip, mergeTipTimes: <= 0 },
                }
            );
        }
    }
}
