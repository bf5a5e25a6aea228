namespace Vantry.Game;

// What leaves the map for an entrance is seen to fly there.
public sealed partial class MergeMainForm
{
    private const int c_ArrivalSound = 20015;

    private void OnPutItemInBackpack(PutItemInBackpackEventArgs e)
    {
        if (e.ItemId != "" && ItemMgr.Instance.GetItem(e.ItemId)?.Entity is { } entity)
        {
            FlyTo(GameFunctionType.Backpack, "ItemReceiveEff", entity.Node.LocalPosition, 0);
        }
    }

    private void OnPutActivityResInBackpack(ActivityDropEventArgs e)
    {
        if (MapMgr.Instance.isFriendMap || !GameEntry.UIPopupMgr.CanPopup || !Active)
        {
            return;
        }
        if (e.DropType == ActivityDropType.MainPlot)
        {
            FlyTo(GameFunctionType.MainPlot, "PlotCoinFlyEff", e.StartPos, e.delay);
        }
        else if (e.DropType == ActivityDropType.WeekRoutine_BackPack && ActivityMgr.Instance.WeeklyRoutine?.ActivityInfo is { } week)
        {
            FlyTo(GameFunctionType.Backpack, week.effName, e.StartPos, e.delay);
        }
    }

    private void FlyTo(GameFunctionType function, string effect, Vector3 from, float delay)
    {
        if (!EntranceBtnSerialIdDic.TryGetValue(function, out int serialId) || GameEntry.UISubView.GetUISubView(serialId) is not { } button)
        {
            return;
        }
        var start = Camera.Main.WorldToUI(from.ToVector2());
        if (delay > 0)
        {
            WhileOpen.Delay(delay, () => FlyToBackpack(effect, button, start));
        }
        else
        {
            FlyToBackpack(effect, button, start);
        }
    }

    private void FlyToBackpack(string effect, UISubViewLogic button, Vector2 start)
    {
        void Fly(UIEffectItem item)
        {
            if (item.Particles is { } particles)
            {
                // Particles count downwards.
                particles.Target = item.ToLocal(button.Position.ToVector2()) * new Vector2(1, -1);
                particles.Arrived = () =>
                {
                    particles.Arrived = null;
                    Welcome(button);
                };
            }
        }
        WhileOpen.OpenUIEffect("Effect/Common/" + effect, new UIEffectItemParam { parent = this, LocPos = start, OnOpen = Fly });
    }

    private static void Welcome(UISubViewLogic button)
    {
        if (button.Available)
        {
            Motions.EndAll(button);
            var bounce = button.Scope.Sequence();
            foreach (float scale in (ReadOnlySpan<float>)[1.1f, 0.92f, 1.05f, 1])
            {
                bounce.Append(button.ScaleTo(scale, 0.05f));
            }
        }
        GameEntry.Sound.PlayUISound(c_ArrivalSound);
    }
}
