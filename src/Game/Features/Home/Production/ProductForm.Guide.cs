/*
 * Leads the player through the guide steps of the patch, while other buildings fall back to the
 * base guide. When the opening animation ends, CheckBuildGuide picks the step that fits the elf
 * and the first batch. After that, events carry the guide on: a started batch, a finished guide
 * step, or a completed batch. Each handler asks CanBegin or looks at the first batch before it
 * moves on, so the order of the checks decides which step wins.
 */
namespace Vantry.Game;

// The guide at the vegetable patch: assigning an elf, starting a batch and collecting it.
public sealed partial class ProductForm
{
    private static GuideManager Guides => GuideManager.Instance;
    private bool IsPatch => m_ProductBuildCtrl.BuildDef.BuildID == HouseId.Patch;
    /// <summary>
    /// The batch in the first place, not the oldest one. It is null if that place is empty, even
    /// while a batch in the second place is still running.
    /// </summary>
    private ProductQueueItem? FirstBatch => m_ProductQueue.FirstOrDefault()?.ProductItem;

    protected override void OnOpenAnimComplete()
    {
        base.OnOpenAnimComplete();
        CheckBuildGuide();
    }

    protected override void CheckBuildGuide()
    {
        if (!IsPatch)
        {
            base.CheckBuildGuide();
            return;
        }

        WhileOpen.Subscribe<ProductBuildProductionCompletionEventArgs>(OnProductBuildProductionCompletion);
        WhileOpen.Subscribe<GuideEventArgs>(OnGuideEvent);
        if (CanBegin(GuideID.BuildGuide_HuaPu2))
        {
            // The preceding step may still be running when the form opens, so it is cut short
            // before the next one is checked.
            if (Guides is { IsGuideRunning: true, currentGuideId: GuideID.BuildGuide_HuaPu1 })
            {
                Guides.CutDone(needNext: true, doNotDone: false);
                GameEntry.CameraManager.SetScreenMaskStatus(true);
            }

            Guides.CheckGuide(GuideID.BuildGuide_HuaPu2);
        }
        else if (m_ProductBuildCtrl.WorkInBuildElfInfo != null && CanBegin(GuideID.BuildGuide_HuaPu5))
        {
            Guides.CheckGuide(GuideID.BuildGuide_HuaPu5);
        }
        else if (FirstBatch is { } batch)
        {
            if (CanBegin(GuideID.BuildGuide_HuaPu6))
            {
                Guides.CheckGuide(GuideID.BuildGuide_HuaPu6);
            }
            else if (batch.IsComplete && CanBegin(GuideID.BuildGuide_HuaPu9))
            {
                // The batch finished before the form was opened, so the speed-up steps are passed
                // over.
                ShowReap();
            }
            else if (!batch.IsComplete && CanBegin(GuideID.BuildGuide_HuaPu7))
            {
                Guides.CheckGuide(GuideID.BuildGuide_HuaPu7);
            }
        }
    }

    private static bool CanBegin(GuideID guide) => Guides.JustCheckGuide(guide) != GuideID.None;

    // The next step is collecting the batch, whether it was sped up or not.
    private static void ShowReap(GuideID ignored = GuideID.None)
    {
        // Step 8 is marked as done first, since a finished batch leaves nothing to speed up.
        Guides.GuideDoneBeforeDelay(GuideID.BuildGuide_HuaPu8);
        Guides.CheckGuide(GuideID.BuildGuide_HuaPu9, ignored);
    }

    /// <summary>
    /// Called after RefreshProduct, so the new batch already has its place when the guide goes on.
    /// </summary>
    private void OnStarted()
    {
        if (IsPatch)
        {
            Guides.CheckGuideAfterCurrent(
                CanBegin(GuideID.BuildGuide_HuaPu6) ? GuideID.BuildGuide_HuaPu6 : GuideID.BuildGuide_HuaPu7,
                WhileOpen
            );
        }
    }

    private void OnGuideEvent(GuideEventArgs e)
    {
        if (e.GuideMonment != GuideMonment.GuideDone || FirstBatch is not { } batch)
        {
            return;
        }

        // ShowReap is not needed here: step 8 has just been done, so only step 9 is left to check.
        if (e.GuideID == GuideID.BuildGuide_HuaPu8 && batch.IsComplete)
        {
            Guides.CheckGuide(GuideID.BuildGuide_HuaPu9);
        }
        else if (e.GuideID == GuideID.BuildGuide_HuaPu6 && batch.IsComplete)
        {
            ShowReap();
        }
        else if (e.GuideID == GuideID.BuildGuide_HuaPu6)
        {
            Guides.CheckGuide(GuideID.BuildGuide_HuaPu7);
        }
    }

    private void OnProductBuildProductionCompletion(ProductBuildProductionCompletionEventArgs e)
    {
        // While step 8 is the current one, nothing happens here; OnGuideEvent goes on to step 9
        // when step 8 is done.
        if (e.BuildCtrl == m_ProductBuildCtrl && CanBegin(GuideID.BuildGuide_HuaPu9) && Guides.currentGuideId != GuideID.BuildGuide_HuaPu8)
        {
            // The form covers the batch at which the guide will point.
            GameEntry.UI.CloseUIForm(UIFormId.SpeedUpTimeUsageForm);
            ShowReap(Guides.currentGuideId);
        }
    }
}
