namespace Vantry.Game;

// Things that fly from the map to an entrance.
public abstract partial class MainForm
{
    /// <summary>Shows the items that an activity has dropped on the map.</summary>
    /// <param name="home">The function that keeps the items, unless the activity names another one.</param>
    protected void FlyActivityDrop(ActivityDropType type, GameFunctionType home, Vector3 from, float delay)
    {
        if (MapMgr.Instance.isFriendMap || !GameEntry.UIPopupMgr.CanPopup || !Active)
        {
            return;
        }

        var (ownHome, effect) = ActivityMgr.FlightOf(type);
        if (!string.IsNullOrEmpty(effect))
        {
            FlyTo(ownHome == GameFunctionType.None ? home : ownHome, effect, from, delay);
        }
    }

    /// <summary>Plays a flight to the entrance of a function, if it is visible.</summary>
    protected void FlyTo(GameFunctionType function, string effect, Vector3 from, float delay)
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
                // The y axis of particles points down.
                particles.Target = item.ToLocal(button.Position.ToVector2()) * new Vector2(1, -1);
                particles.Arrived = () =>
                {
                    particles.Arrived = null;
                    PlayArrival(button);
                };
            }
        }

        WhileOpen.OpenUIEffect(
            "Effect/Common/" + effect,
            new UIEffectItemParam
            {
                parent = this,
                LocPos = start,
                OnOpen = Fly,
            }
        );
    }

    private static void PlayArrival(UISubViewLogic button)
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

        GameEntry.Sound.PlayUISound(SoundId.Arrive);
    }
}
